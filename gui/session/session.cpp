#include "gui/session/session.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QPointer>
#include <QThread>
#include <QWidget>

#include "engine/commands/command_loop.h"
#include "engine/commands/configuration_file.h"
#include "engine/commands/startup.h"
#include "engine/compiler/model_stages.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/diversion.h"
#include "engine/session/input.h"
#include "gui/session/output.h"
#include "gui/session/solver_figures.h"

namespace {
Session* theSession = nullptr;

bool onWindowsThread() {
  return QThread::currentThread() == qApp->thread();
}

// Who waits for the engine stands in the middle of its work, and so do all that have called it, while the
// user may close any of their windows. What is deleted meanwhile only disappears, and stays in memory until
// all of them have returned.
class Deferred : public QObject {
public:
  Deferred() { qApp->installEventFilter(this); }
  ~Deferred() override {
    for (const QPointer<QObject>& object : objects_) {
      const auto* window = qobject_cast<QWidget*>(object);
      const bool isOpen = window && window->isWindow() && window->isVisible();
      if (!isOpen) delete object; // else somebody has opened it again
    }
  }
  void release() {
    qApp->removeEventFilter(this);
    deleteLater(); // with all it holds, unless somebody else still waits: then it is held, too
  }

protected:
  bool eventFilter(QObject* object, QEvent* event) override {
    if (event->type() != QEvent::DeferredDelete) return false;
    objects_ << object;
    return true;
  }

private:
  QList<QPointer<QObject>> objects_;
};

// Handles events until something has come about.
void waitUntil(const std::function<bool()>& done) {
  auto* deferred = new Deferred;
  while (!done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  deferred->release();
}
} // namespace

std::atomic<bool> Session::closing_ = false;

Session& session() {
  return *theSession;
}

struct Session::Options {
  OPTIONSTATE known, saved;
};

Session::Session(const std::string& programFolder, const std::string& currentFolder)
    : work_(std::make_unique<WORKSPACE>()), state_(std::make_unique<ENGINESTATE>()),
      output_(std::make_unique<Output>()), programFolder_(programFolder), startFolder_(currentFolder) {
  theSession = this;
  closing_ = false;
  INIT(*state_);
  WNDPARAM(*state_);
  bool found, error;
  GETCONFIG(*state_, programFolder, currentFolder, found, error);
  isConfigured_ = !error;
  options_ = std::make_unique<Options>();
  options_->saved = state_->options;
  memoryLimit_ = options_->saved.MXMEMB;
  hasMemory_ = BEGINSESSION(*work_, *state_);
  copyFacts();
}

bool Session::saveOptions() {
  if (!PUTCONFIG(*state_, programFolder_, startFolder_)) return false;
  options_->saved = state_->options;
  return true;
}

const OPTIONSTATE& Session::savedOptions() const {
  return options_->saved;
}

Session::~Session() {
  if (thread_) {
    // Work that is going on stops at its next look at the flag, and questions are answered as if cancelled.
    closing_ = interrupted = true;
    quit();
    while (!thread_->isFinished()) {
      interrupted = true;
      QCoreApplication::processEvents();
      thread_->wait(10);
    }
  }
  if (hasMemory_) ENDSESSION(*state_);
  theSession = nullptr;
}

bool Session::freeNow() const {
  return (turn_ == WINDOWS || turn_ == WAITING) && !jobWorks_ && !hasLine_ && !scriptCame_ && !quit_ &&
         busy <= 0;
}

bool Session::isFree() const {
  std::lock_guard lock(mutex_);
  return freeNow();
}

bool Session::canBeFree() const {
  return isFree() || takesLine();
}

bool Session::beFree() {
  if (isFree()) return true;
  if (!takesLine()) return false;
  {
    std::lock_guard lock(mutex_);
    dropped_ = true;
  }
  wake_.notify_all();
  waitUntil([this] {
    std::lock_guard lock(mutex_);
    return freeNow() || quit_;
  });
  return isFree();
}

Facts Session::facts() const {
  std::lock_guard lock(mutex_);
  return facts_;
}

OPTIONSTATE Session::options() const {
  std::lock_guard lock(mutex_);
  return options_->known;
}

void Session::copyFacts() {
  const ENGINESTATE& state = *state_;
  options_->known = state.options;
  facts_.lines = state.text.NLINES;
  facts_.rows = state.gen.NROWS;
  facts_.variables = state.gen.NVARS;
  facts_.solved = state.solution.SOLVALID;
  facts_.solvedModel = SOLVEDMODEL(state);
  facts_.solveDepth = state.solution.SOLVEDEPTH;
}

bool Session::ask(const Work& work) {
  Turn before;
  {
    std::lock_guard lock(mutex_);
    bool within = turn_ == LENT && questions_ == 0; // another ask
    if (!within && !freeNow()) return false;
    before = turn_;
    turn_ = LENT;
  }
  RUNGUARDED(*state_, work);
  PRINTB();
  std::lock_guard lock(mutex_);
  turn_ = before;
  if (before != LENT) copyFacts();
  if (before == WAITING) wake_.notify_all(); // for what came meanwhile
  return true;
}

bool Session::run(const Work& work) {
  Job job{work};
  if (!beFree()) return false;
  {
    std::unique_lock lock(mutex_);
    if (!freeNow()) return false;
    interrupted = false; // a late answer to the question of an earlier run
    if (turn_ == WINDOWS) {
      lock.unlock();
      return ask(work);
    }
    job_ = &job;
    jobWorks_ = true;
  }
  wake_.notify_all();
  Q_EMIT freeChanged();
  waitUntil([&job] { return job.done; });
  Q_EMIT freeChanged();
  return true;
}

void Session::doJob(std::unique_lock<std::mutex>& lock) {
  Job* job = std::exchange(job_, nullptr);
  turn_ = WORKING;
  lock.unlock();
  RUNGUARDED(*state_, job->work);
  PRINTB();
  lock.lock();
  turn_ = WAITING;
  jobWorks_ = false;
  copyFacts();
  postToWindows([job] { job->done = true; });
}

bool Session::takesLine() const {
  std::lock_guard lock(mutex_);
  return turn_ == WAITING && !job_ && !hasLine_ && !scriptCame_ && !quit_;
}

bool Session::giveLine(const std::string& line) {
  if (!takesLine()) return false; // only this thread gives lines and work
  {
    std::lock_guard lock(mutex_);
    line_ = line;
    hasLine_ = true;
  }
  wake_.notify_all();
  Q_EMIT freeChanged();
  return true;
}

bool Session::takeScript(const std::string& file) {
  if (!beFree() || !ask([&](ENGINESTATE& state) { TAKE(state, file); })) return false;
  {
    std::lock_guard lock(mutex_);
    scriptCame_ = turn_ == WAITING;
  }
  wake_.notify_all();
  return true;
}

void Session::quit() {
  {
    std::lock_guard lock(mutex_);
    quit_ = true;
  }
  wake_.notify_all();
}

Session::Wait Session::waitForLine(std::string& line) {
  line.clear();
  // Only the engine's thread can wait. Work that the windows do themselves gets no answer.
  if (onWindowsThread()) return LINE;

  std::unique_lock lock(mutex_);
  turn_ = WAITING;
  copyFacts();
  postToWindows([] { Q_EMIT session().freeChanged(); });
  auto somethingCame = [this] {
    return turn_ == WAITING && (job_ || hasLine_ || scriptCame_ || dropped_ || quit_);
  };
  for (wake_.wait(lock, somethingCame); job_; wake_.wait(lock, somethingCame)) doJob(lock);
  turn_ = WORKING;
  if (hasLine_) line = std::exchange(line_, "");
  const Wait end = dropped_ ? DROPPED : quit_ && !hasLine_ ? QUIT : LINE;
  hasLine_ = scriptCame_ = dropped_ = false;
  return end;
}

void Session::commandLoop() {
  (void)COMMND(*state_, this); // the windows stay, whatever a command has done
  CLOSETAKES(*state_);
  state_->io.INPUTENDED = false;
  busy = 0;
  std::lock_guard lock(mutex_);
  turn_ = WINDOWS;
  quit_ = false;
  copyFacts();
}

void Session::start() {
  constexpr unsigned STACK = 64 << 20;
  if (thread_) thread_->wait();
  turn_ = WORKING;
  quit_ = false;
  thread_.reset(QThread::create([this] { commandLoop(); }));
  thread_->setStackSize(STACK);
  connect(thread_.get(), &QThread::finished, this, &Session::ended);
  thread_->start();
}

void Session::onWindows(const std::function<void()>& work) {
  if (closing_) return;
  if (!onWindowsThread()) {
    auto unlessClosing = [&] {
      if (!closing_) work();
    };
    holdRuntime(true);
    QMetaObject::invokeMethod(theSession, unlessClosing, Qt::BlockingQueuedConnection);
    holdRuntime(false);
    return;
  }
  // The engine is lent to the windows: whatever the user clicks while the question stands finds it busy.
  Session& session = *theSession;
  auto count = [&](int step) {
    std::lock_guard lock(session.mutex_);
    session.questions_ += step;
  };
  count(1);
  work();
  count(-1);
}

void Session::postToWindows(std::function<void()> work) {
  QMetaObject::invokeMethod(theSession, std::move(work), Qt::QueuedConnection);
}
