"""The same as embedding.c, in Python.   usage: embedding.py [LIBRARY]"""
import ctypes as C, sys, threading
INT, REALS, TEXT = C.c_int, C.POINTER(C.c_double), C.c_void_p
talmo = C.CDLL(sys.argv[1] if len(sys.argv) > 1 else "libtalmfd15.so")

PLAN = b"""SETS: PRODUCT/ CHAIR TABLE/: PROFIT, HOURS, MAKE; ENDSETS
DATA: PROFIT = @POINTER( 1); HOURS = @POINTER( 2); LABOUR = ?; ENDDATA
MAX = @SUM( PRODUCT: PROFIT * MAKE); [WORK] @SUM( PRODUCT: HOURS * MAKE) <= LABOUR; @FOR( PRODUCT: MAKE <= 50);
DATA: @POINTER( 3) = MAKE; @POINTER( 4) = @DUAL( WORK); ENDDATA"""
SEARCH = b"""SETS: ITEM/ 1..50/: TAKE; PART/ 1..7/: LESS, MORE; ENDSETS MIN = @SUM( PART: LESS + MORE);
@FOR( PART( I): @SUM( ITEM( J): @MOD( J^( I + 1), 101) * ( TAKE( J) - 0.5)) + LESS( I) - MORE( I) = 0.25);
@FOR( ITEM: @BIN( TAKE));"""
sites = {1: {"name": "Berlin", "labour": b"120", 1: (20, 30), 2: (1, 2)},
         2: {"name": "Ulm", "labour": b"80", 1: (25, 30), 2: (1, 2)}}

def answer(site, line, capacity):
    C.memmove(line, site["labour"], len(site["labour"]))
    return len(site["labour"])
def read(site, pointer, count, values):
    for i in range(count): values[i] = site[pointer][i]
    return 0
def write(site, pointer, count, values):
    site[pointer] = values[:count]
    return 0
def watch(site, progress, values): site["found"] = not progress[1] and values[3] < 1E30
def stop(site, flag): flag[0] = site.get("found", False)
def hear(site, error, text, length): site["error"] = error

calls = {}
for name, function, result, *arguments in (
        ("GETCALLINPUT", answer, INT, TEXT, INT), ("SIGERROR", hear, None, INT, TEXT, INT),
        ("GETPTRVALS", read, INT, INT, INT, REALS), ("PUTPTRVALS", write, INT, INT, INT, REALS),
        ("NWATSUPC", watch, None, C.POINTER(INT), REALS), ("USERINTERRUPT", stop, None, C.POINTER(INT))):
    calls[name] = C.CFUNCTYPE(result, C.c_void_p, *arguments)(lambda site, *rest, f=function: f(sites[site], *rest))
    talmo.SETCALLBACK(name.encode(), calls[name])

def plan(number, site):
    state, work = C.create_string_buffer(talmo.SIZEOFTMQTYPE()), C.create_string_buffer(24)
    talmo.INIT(state)
    talmo.SETCONTEXT(state, C.c_void_p(number))
    talmo.CREATEWORKSPACE(work, C.byref(C.c_longlong(8000000)))
    talmo.INTMEM(work, state)
    talmo.DVRTOUT(state, b"/dev/null", C.byref(INT(9)))  # no reports on the standard output
    site["answers"] = []
    for model in PLAN, SEARCH, b"MAX = 3 * * X;":
        talmo.LOADMODEL(work, state, model, C.byref(INT(len(model))))
        talmo.SOLVER(work, state, C.byref(INT(0)))
        objective = C.c_double()
        site["answers"].append((talmo.SOLUTIONSTATUS(state, C.byref(objective)), objective.value))
    talmo.ENDSTATE(state)  # closes the file, too
    talmo.DELETEWORKSPACE(work)

threads = [threading.Thread(target=plan, args=site) for site in sites.items()]
for thread in threads: thread.start()
for thread in threads: thread.join()
for site in sites.values():
    print("%s: %g with %g chairs and %g tables, %g more for another hour; search: status %d; mistake: error %d" % (
        site["name"], site["answers"][0][1], *site[3], *site[4], site["answers"][1][0], site["error"]))
