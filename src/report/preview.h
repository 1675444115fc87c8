// The window that shows a document before it is printed, or in place of it.
#pragma once

#include "report/output.h"

#include <QAbstractScrollArea>
#include <QDialog>

class QComboBox;
class QSpinBox;

// The pages of a document, one below the other.
class PageView : public QAbstractScrollArea
{
public:
    // Besides a number, the scale can follow the window.
    static constexpr double fitWidth = 0;
    static constexpr double fitPage = -1;

    PageView(const Document &document, QWidget *parent);

    void setScale(double scale); // 1 = as large as on paper
    double scale() const;        // as it is now
    void goTo(int page);
    int page() const; // the one being read

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    QSize pageSize() const; // on the screen
    int pitch() const;      // from one page to the next
    void layOut();

    const Document &document_;
    double scale_ = fitWidth;
};

// Asks for the printer, the pages and the number of copies.
class PrintDialog : public QDialog
{
public:
    PrintDialog(int pages, const QString &usualPrinter, QWidget *parent);

    QString printer() const;
    int first() const;
    int last() const;
    int copies() const;

    void accept() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    QComboBox *printer_;
    QSpinBox *first_;
    QSpinBox *last_;
    QSpinBox *copies_;
    const int pages_;
};

class PreviewWindow : public QDialog
{
public:
    PreviewWindow(const Document &document, std::filesystem::path folder, QWidget *parent);

    void print();
    void save();

protected:
    void wheelEvent(QWheelEvent *event) override; // with Ctrl: larger, smaller

private:
    void addKeys();
    void zoom(int step);

    const Document &document_;
    std::filesystem::path folder_;
    PageView *view_;
    QSpinBox *page_;
    QComboBox *scale_;
};
