// The documents, each in a window of its own within the main window.
#pragma once

#include <QMdiArea>
#include <QPointer>

class Document;

class DocumentArea : public QMdiArea {
  Q_OBJECT
public:
  DocumentArea();

  void add(Document* document);       // opens a window for it
  QList<Document*> documents() const; // the one in front first, minimised ones last
  Document* top() const;              // null: none, or all are minimised
  void bringToFront(Document* document);
  void sendToBack();                    // the window in front; the next one gets the focus
  void tile(Qt::Orientation direction); // horizontal: one below another
  bool close(Document* document);       // false: it stays open

protected:
  void changeEvent(QEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;

private:
  struct Placed {
    QPointer<QMdiSubWindow> window;
    int number;
    QRect place;
  };
  int inSight() const;
  QRect placeOf(int number) const; // of a new window
  int freePlace() const;
  void noteState(QMdiSubWindow* window); // it was minimised, maximised or restored
  QMdiSubWindow* windowOf(const Document* document) const;
  void setColours();

  QList<Placed> placed_; // windows that nobody has moved since they came
};
