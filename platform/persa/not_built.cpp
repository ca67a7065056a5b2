// Functions of persa9.h that are still to be built. Each answers ERR_NOTBUILT; remove it here when it gets a
// body.
#include "platform/persa/persa9.h"

using namespace persa;

int QSwriteSMPSFile(int, const char*, const char*, const char*, int) {
  return ERR_NOTBUILT;
}
int QSwriteSMPIFile(int, const char*, const char*, const char*) {
  return ERR_NOTBUILT;
}
