// Actions of the compiler's states in SETS, DATA and INIT sections; each is named after what has been read.
#pragma once

#include "engine/compiler/compiler.h"

// SETS sections.
void openSets(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);         // ST_SETS
void declareSet(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);       // ST_SET
void addParent(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);        // ST_PARENT
void beginAttributes(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);  // ST_ATTRIBUTES
void declareAttribute(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec); // ST_ATTRIBUTE
void endSet(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);           // ST_ENDSET
void addMember(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);        // ST_MEMBER
void beginTuples(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);      // ST_TUPLES
void addTuplePart(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);     // ST_TUPLE
void endMembers(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);       // ST_ENDMEMBERS
void closeSets(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);        // ST_ENDSETS
void endMemberRange(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);   // ST_MEMBERLAST
void openMemberLink(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);   // ST_MEMBERLINK, ST_POINTERSET
void numberPointerSet(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec); // ST_POINTERNUMBER

// DATA and INIT sections: values.
void openData(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);      // ST_DATA
void addTarget(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);     // ST_TARGET
void buildColumns(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);  // ST_VALUES
void addValue(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);      // ST_VALUE
void addValueName(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);  // ST_VALUENAME
void askValue(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);      // ST_VALUEASK
void commaInValues(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec); // ST_VALUECOMMA
void signValue(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);     // ST_VALUESIGN
void endValueRange(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec); // ST_VALUELAST
void endValues(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);     // ST_ENDVALUES
void endInput(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);      // ST_ENDINPUT
void closeData(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);     // ST_ENDDATA

// DATA and INIT sections: links and @QRAND( as values.
void openInputLink(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);    // ST_INLINK
void addInputArgument(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec); // ST_INARGUMENT
void commaInInputLink(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec); // ST_INCOMMA
void readInputLink(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);    // ST_INCLOSE, ST_POINTERCLOSE
void openQrand(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);        // ST_QRAND
void seedQrand(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);        // ST_QRANDSEED, ST_QRANDNAME
void drawQrand(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec);        // ST_QRANDCLOSE
