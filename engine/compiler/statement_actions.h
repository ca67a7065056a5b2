// Actions of the compiler's states outside the input statements of DATA, INIT and SETS sections; each is
// named after what has been read.
#pragma once

#include "engine/compiler/compiler.h"

// Expressions (expressions.cpp).
ACTION readSign;         // ST_SIGN
ACTION readOperand;      // ST_OPERAND
ACTION readOperator;     // ST_OPERATOR
ACTION readObjective;    // ST_OBJECTIVE
ACTION readRelation;     // ST_RELATION
ACTION openCall;         // ST_CALL
ACTION openSubscripts;   // ST_SUBSCRIPT
ACTION readComma;        // ST_COMMA
ACTION readClose;        // ST_CLOSE
ACTION readSize;         // ST_SIZE
ACTION openMembership;   // ST_INSET
ACTION openIndexFn;      // ST_INDEXFNFIRST
ACTION readIndexFnPart;  // ST_INDEXFNNAME, ST_TEXT
ACTION readPosition;     // ST_POSITION
ACTION openSetCondition; // ST_SETCONDITION

// Whether the place is one for a statement, not one within an expression or a condition.
bool standsAlone(const COMPILERREC& rec);

// A function begins: what the statement begins with is no list of targets.
void endTargets(COMPILERREC& rec);

// Completes the function or subscripted name that ")" has closed (functions.cpp).
void completeFunction(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, OPERATORENTRY opener);

// Set loops, @WHILE( and @IFC( (loops.cpp).
ACTION openLoop;       // ST_LOOP
ACTION openFor;        // ST_FOR
ACTION readLoopSet;    // ST_LOOPSET
ACTION openIndexList;  // ST_INDEXOPEN
ACTION readIndexName;  // ST_INDEXNAME
ACTION closeIndexList; // ST_INDEXCLOSE
ACTION openCondition;  // ST_CONDITION
ACTION readColon;      // ST_COLON
ACTION openIf;         // ST_IFC
ACTION readElse;       // ST_ELSE
ACTION openWhile;      // ST_WHILE
ACTION readBreak;      // ST_BREAK
// Closes a block or set loop at its ")".
void completeLoop(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, int token);

// Statements, titles and sections (statements.cpp).
ACTION endStatement;  // ST_STATEMENT
ACTION endModel;      // ST_END
ACTION openRowName;   // ST_ROWOPEN
ACTION readRowName;   // ST_ROWNAME
ACTION closeRowName;  // ST_ROWCLOSE
ACTION readTitle;     // ST_TITLETEXT, ST_MODELNAME
ACTION openCalc;      // ST_CALC
ACTION closeCalc;     // ST_ENDCALC, ST_ENDPROCEDURE
ACTION openProcedure; // ST_PROCEDURE
ACTION nameProcedure; // ST_PROCNAME
ACTION openSubmodel;  // ST_SUBMODEL
ACTION nameSubmodel;  // ST_SUBMODELNAME
ACTION closeSubmodel; // ST_ENDSUBMODEL
ACTION openPosd;      // ST_POSD
ACTION readPosdName;  // ST_POSDNAME
ACTION endPosd;       // ST_ENDPOSD
ACTION openOutcomes;  // ST_SPDISTTABLE

// Commands of CALC sections (commands.cpp).
ACTION openCommand;    // ST_COMMAND
ACTION addSubmodel;    // ST_COMMANDNAME
ACTION closeCommand;   // ST_COMMANDCLOSE
ACTION openSetting;    // ST_SETTING
ACTION openExport;     // ST_EXPORT
ACTION openScenes;     // ST_GENSCENE
ACTION omitArgument;   // ST_OMITCOMMA, ST_OMITCLOSE
ACTION openRank;       // ST_RANK
ACTION addRankName;    // ST_RANKNAME
ACTION closeRank;      // ST_RANKCLOSE
ACTION openCalcInput;  // ST_CALCINLINK
ACTION openCalcOutput; // ST_CALCOUTLINK

// Output statements (outputs.cpp).
// The link whose token has been read; fails when the program around the engine has no such link.
const DATALINK* linkOf(const ENGINESTATE& state, COMPILERREC& rec);
// Whether it takes the results of @WRITE and @WRITEFOR, and so many columns of them.
void checkResultsLink(COMPILERREC& rec);
void checkResultColumns(COMPILERREC& rec);
// In CALC: writes the link with the items read so far.
ACTION writeOutputLink;
ACTION openOutput;        // ST_OUTLINK
ACTION addOutputArgument; // ST_OUTARGUMENT
ACTION commaInOutputLink; // ST_OUTCOMMA
ACTION closeOutputLink;   // ST_OUTCLOSE

ACTION addItem;        // ST_ITEM
ACTION addTextItem;    // ST_TEXTITEM
ACTION commaInItems;   // ST_ITEMCOMMA
ACTION openModifier;   // ST_MODIFIER
ACTION closeModifier;  // ST_MODIFIERCLOSE
ACTION addStatusItem;  // ST_STATUSITEM
ACTION openTable;      // ST_TABLE
ACTION addTableName;   // ST_TABLENAME
ACTION addTableNumber; // ST_TABLENUMBER
ACTION endOutput;      // ST_ENDOUTPUT
