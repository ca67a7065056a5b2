/* What programs and the engine hand each other beside texts and values: the work area, and the numbers that
 * stand for something. The engine itself takes them from here. */
#pragma once

struct WORKSPACE {
  int* words;
  long long size; /* words that it holds */
  int file;       /* of the engine's own */
#ifdef __cplusplus
  WORKSPACE() : words(nullptr), size(0), file(-1) {}
#endif
};

/* What SOLUTIONSTATUS answers. */
enum {
  QS_OPTIMAL = 1,     /* the best solution that there is */
  QS_INFEASIBLE = 3,  /* there is no solution */
  QS_UNBOUNDED = 4,   /* the objective has no limit */
  QS_FEASIBLE = 5,    /* a solution, not proven to be the best; or the model has no objective */
  QS_INFORUNB = 6,    /* one of 3 and 4 */
  QS_LOCALOPT = 8,    /* the best solution in its neighbourhood */
  QS_LOCALINFEAS = 9, /* no solution in the neighbourhood that was searched */
  QS_CUTOFF = 10,     /* a solution, where others were cut off */
  QS_NUMERR = 11,     /* a numeric error */
  QS_NONE = 12        /* none: the model is not solved, or stopped before there was a solution */
};

/* What SOLVER does. It prints what it shows. */
enum {
  RUN_SOLVE = 0,              /* solves the model, as the command GO */
  RUN_DISPLAY = 1,            /* GEN */
  RUN_GENERATE = 2,           /* generates it and no more */
  RUN_STATISTICS = 4,         /* STATS */
  RUN_PICTURE = 6,            /* PICTURE */
  RUN_DUAL = 12,              /* DUAL */
  RUN_VECTORISED = 14,        /* VECTOR */
  RUN_DETEQ = 16,             /* XDETEQ */
  RUN_NONLINEARROWS = 22,     /* SHOWNL */
  RUN_TRIANGULARPICTURE = 23, /* PICTURE L */
  RUN_BLOCKPICTURE = 24,      /* PICTURE B */
  RUN_FIXEDVARIABLES = 26,    /* LISTFIX */
  RUN_DEBUG = 27              /* DEBUG */
};

/* What FINDNAMEINDEX finds. */
enum {
  NAME_NONE = 0,
  NAME_SET = 1,
  NAME_ROW = 2,  /* a constraint */
  NAME_ATTR = 4, /* an attribute */
  NAME_SCALAR = 5
};

/* Items of STATUPD: sizes of the model. Negative ones are final, positive ones still grow. */
enum {
  STATUS_RUN = 0, /* 0: a run begins, 1: it has ended */
  STATUS_VARIABLES = 1,
  STATUS_CONSTRAINTS = 2,
  STATUS_NONZEROS = 3,
  STATUS_INTEGERS = 4,
  STATUS_NLNONZEROS = 5, /* NL: nonlinear */
  STATUS_NLCONSTRAINTS = 6,
  STATUS_NLVARIABLES = 7,
  STATUS_MODELCLASS = 8 /* 1 LP, 4 QP, 7 NLP; 1 more: all variables are whole, 2 more: some are */
};

/* Places in the two arrays of NWATSUPC. A value of 1E30 or more is not known yet. */
enum {
  NOW_STATUS = 0, /* as SOLUTIONSTATUS */
  NOW_ENDED = 1,  /* 1: the solve is over, with these figures; nothing follows */
  NOW_SOLVER = 2, /* KIND_...; 0 while the model is generated */
  NOW_ITERATIONS = 3,
  NOW_STEPS = 4, /* of an integer or global search: its nodes; -1: no search */
  NOW_STOP = 5,  /* the program may set it: 1 stops the solve, which keeps the best solution */
  NOW_NONZEROS = 6,
  NOW_NLNONZEROS = 7,
  NOW_NLCONSTRAINTS = 8,
  NOW_NLVARIABLES = 9,
  NOW_OPEN = 11, /* nodes that are left */
  NOW_HOLD = 12,
  NOW_MODELCLASS = 14
};
enum {
  NOW_INFEASIBILITY = 0, /* by how much the point misses constraints */
  NOW_OBJECTIVE = 1,
  NOW_BOUND = 2, /* no solution can be better */
  NOW_BEST = 3   /* objective of the best solution */
};
enum {
  KIND_GLOBAL = 1,
  KIND_MULTI = 2, /* from many starts */
  KIND_INTEGER = 3,
  KIND_CONTINUOUS = 4,
  KIND_DEBUG = 5,
  KIND_BNP = 7 /* branch and price */
};

/* Entries of the outline (GETOBJVWOBJ), with their levels in the tree. */
enum {
  VIEW_MODEL = 0,        /* 0 */
  VIEW_SETS = 1,         /* 1 */
  VIEW_SET = 6,          /* 2 */
  VIEW_ATTRIBUTE = 7,    /* 3 */
  VIEW_SCALAR = 10,      /* 2 */
  VIEW_ROW = 12,         /* 2, 3 for one without a name */
  VIEW_UNNAMEDROWS = 13, /* 2 */
  VIEW_SCALARS = 16,     /* 1 */
  VIEW_ROWS = 17         /* 1 */
};

/* Codes of LINKTOTALM. Six letters are the option of that name, which can be set; `real` or `whole` holds its
 * value. All others are whole, and read only but for the last ones. */
enum {
  LINK_TERSEO = 1,
  LINK_IPTOLR = 2,    /* real */
  LINK_HASHURDLE = 3, /* 0: the option HURDLE is NONE; can be set */
  LINK_HURDLE = 4,    /* real */
  LINK_LINES = 5,     /* of the model text */
  LINK_CONSTRAINTS = 6,
  LINK_VARIABLES = 7,
  LINK_INTEGERS = 8,
  LINK_WORDSUSED = 10, /* of the work area, and 2^30 times LINK_WORDSUSEDHIGH */
  LINK_WORDS = 11,     /* of the work area */
  LINK_TERMINAL = 14,  /* input unit of the terminal */
  LINK_INPUT = 15,     /* input unit in use */
  LINK_LINLEN = 16,
  LINK_ILFTOL = 17, /* real, as the next three */
  LINK_FLFTOL = 18,
  LINK_INFTOL = 19,
  LINK_FNFTOL = 20,
  LINK_LINESTARTS = 21, /* first word in the work area, from 1; 0: no text */
  LINK_CHARACTERS = 22, /* likewise */
  LINK_RELINT = 23,     /* real */
  LINK_LENPAG = 24,
  LINK_STATUS = 25,             /* as SOLUTIONSTATUS */
  LINK_HIDDEN = 26,             /* above 0: the model is hidden */
  LINK_OBJECTIVE = 27,          /* the objective's row, 0: none */
  LINK_GENERATEDVARIABLES = 28, /* with those that the engine has added */
  LINK_TRACELEVEL = 29,         /* can be set */
  LINK_TEXTLENGTH = 30,         /* characters of the model text */
  LINK_SCALARS = 31,            /* variables with a name of their own */
  LINK_ATTRIBUTES = 32,
  LINK_CONSTRAINTNAMES = 33,
  LINK_OROUTE = 34,
  LINK_STAWIN = 35,
  LINK_WNLINE = 36,
  LINK_WNTRIM = 37,
  LINK_ITRLIM = 38,
  LINK_TIMLIM = 39,
  LINK_NLCONSTRAINTS = 40,
  LINK_ERRDLG = 41,
  LINK_DIVERTED = 42,     /* output unit of reports */
  LINK_OUTPUT = 43,       /* output unit of messages */
  LINK_FIXED = 51,        /* variables whose values follow from the model alone */
  LINK_COEFFICIENTS = 52, /* blocks of the matrix in the work area: coefficients, */
  LINK_ROWNUMBERS = 53,   /* their rows, */
  LINK_COLUMNSTARTS = 54, /* the first of each column */
  LINK_SCLRLM = 60,
  LINK_SCLRDL = 62,
  LINK_PRNCLR = 63,
  LINK_CUTOFF = 64, /* real */
  LINK_SENSE = 65,  /* 1: the objective is maximised, -1: minimised, 0: there is none */
  LINK_MXMEMB = 66,
  LINK_COLUMNS = 67,      /* of the matrix that is solved */
  LINK_ROWS = 68,         /* likewise, with the objective */
  LINK_GLOBALSEARCH = 69, /* 1: the model is solved to a global optimum with a proof */
  LINK_TEXTBOOKFORM = 72, /* 1: the next model text is in textbook form (MAX 2X ...); can be set */
  LINK_LNRISE = 73,
  LINK_MEGABYTES = 75, /* of the work area */
  LINK_LINEWIDTH = 76, /* longest command */
  LINK_SETS = 77,
  LINK_MREGEN = 78,
  LINK_ANSWERS = 79, /* that the last solve has kept: see GETMULTIMIPOBJVALS */
  LINK_WORDSUSEDHIGH = 80,
  LINK_SILENCE = 81, /* 1 or more: nothing is printed but messages; can be set */
  LINK_TITLELENGTH = 83,
  LINK_SOLVEDEPTH = 85,   /* solves that are running, one within the other */
  LINK_SEMIDEFINITE = 86, /* matrices of @POSD */
  LINK_STABILITY = 87     /* 1: a command is running; can be set */
};
