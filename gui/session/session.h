// The engine and its thread. The engine runs its command loop there for the whole session; whenever that loop
// waits for a line, it does the work of menu commands instead, while the windows go on handling events.
//
//   run      work that may take time: solves, reports. Events are handled until it is done.
//   ask      a quick look or a quick change, at once.
//   facts    what menus and painting need, without asking.
//
// Work touches no window: take texts out of the windows before, put results in afterwards. Only the engine
// ever waits for the windows (onWindows), never the other way round.
#pragma once

#include <QObject>

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "engine/core/state.h"

class Output;
class QThread;

// What the engine knew when it last began to wait.
struct Facts {
  int lines = 0;               // of the model text
  int rows = 0, variables = 0; // of the generated model
  bool solved = false;         // it holds a solution
  size_t solvedModel = 0;      // of this model, a SOLVEDMODEL
  int solveDepth = 0;          // above 1: a model's own statements solve
};

class Session : public QObject {
  Q_OBJECT
public:
  using Work = std::function<void(ENGINESTATE&)>;

  // Reads the configuration, looked for in the given folders, and takes the memory that it allows.
  Session(const std::string& programFolder, const std::string& currentFolder);
  ~Session() override;
  bool hasMemory() const { return hasMemory_; }       // false: nothing else may be called
  bool isConfigured() const { return isConfigured_; } // false: the configuration file has errors

  bool isFree() const;         // the engine waits for a command, and no question is open
  bool canBeFree() const;      // or a command asks for a line, which may never come
  [[nodiscard]] bool beFree(); // drops that command; false: the engine works
  Facts facts() const;
  OPTIONSTATE options() const;              // as they were then
  [[nodiscard]] bool run(const Work& work); // false: busy, nothing done. A command that asks is dropped
  [[nodiscard]] bool ask(const Work& work); // false: busy, nothing done

  bool takesLine() const; // the engine waits for a command, an answer or model text
  [[nodiscard]] bool giveLine(const std::string& line);   // false: it does not wait
  [[nodiscard]] bool takeScript(const std::string& file); // its commands come next; false: busy
  void start(); // the command loop. Before, and after `ended`, the windows have the engine to themselves
  void quit();  // ends it: the engine reads QUIT
  void interrupt() { interrupted = true; }

  // The options as the configuration file has them, and the memory limit that was in force at the start.
  const OPTIONSTATE& savedOptions() const;
  int memoryLimit() const { return memoryLimit_; }
  const std::string& startFolder() const { return startFolder_; }
  [[nodiscard]] bool saveOptions(); // on the thread that has the engine; false: not written

  // For host functions, which are called on either thread.
  // Does something with windows and waits for it. Not done at all when the program is ending: have the answer
  // of a cancelled question ready.
  static void onWindows(const std::function<void()>& work);
  // The same without waiting. What is posted is done in its order.
  static void postToWindows(std::function<void()> work);
  ENGINESTATE& state() { return *state_; } // on the thread that has the engine
  enum Wait { LINE, DROPPED, QUIT };       // DROPPED: the command that waits for it shall end
  Wait waitForLine(std::string& line);     // EVENTLOOP
  Output& output() { return *output_; }

  std::atomic<bool> interrupted = false; // the user wants the work to stop
  std::atomic<int> busy = 0;             // commands that are being executed

Q_SIGNALS:
  void freeChanged();                // on the windows' thread, like the next
  void ended();                      // the command loop has read QUIT
  void printed(const QString& text); // for the command window; a prompt comes alone
  void figuresTold();                // those of the solver, to be shown at once

private:
  struct Job {
    const Work& work;
    bool done = false; // read and written by the windows' thread only
  };
  enum Turn { // who has the engine
    WINDOWS,  // the windows, as there is no command loop
    WAITING,  // nobody: the command loop waits
    LENT,     // the windows for a moment, while it sleeps
    WORKING   // its own thread
  };

  bool freeNow() const;
  void copyFacts();
  void doJob(std::unique_lock<std::mutex>& lock);
  void commandLoop();

  std::unique_ptr<WORKSPACE> work_;
  std::unique_ptr<ENGINESTATE> state_;
  std::unique_ptr<Output> output_;
  bool hasMemory_ = false, isConfigured_ = true;
  std::unique_ptr<QThread> thread_;
  const std::string programFolder_, startFolder_;
  struct Options; // apart, so that a new one concerns only those that use them
  std::unique_ptr<Options> options_;
  int memoryLimit_ = 0;

  mutable std::mutex mutex_; // for all that follows
  std::condition_variable wake_;
  Turn turn_ = WINDOWS;
  Job* job_ = nullptr;
  bool jobWorks_ = false;
  int questions_ = 0; // open, of work that `ask` does
  bool hasLine_ = false, scriptCame_ = false, dropped_ = false, quit_ = false;
  std::string line_;
  Facts facts_;
  static std::atomic<bool> closing_;
};

Session& session();
