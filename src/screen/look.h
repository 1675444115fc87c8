// How all windows look. A desktop's own theme stays, but for more room beside the texts of grids.
// Where the desktop brings no style, controls are drawn flat, in the colours of its palette.
#pragma once

#include <QProxyStyle>

// The distances between things, in pixels.
constexpr int windowMargin = 16;
constexpr int partGap = 14; // between the parts of a window, and between a label and its field
constexpr int fieldGap = 8; // between fields, and between buttons

// A fixed colour of texts, made lighter where the desktop is dark.
QColor readable(const QColor &colour);

class Look : public QProxyStyle
{
public:
    using QProxyStyle::polish;
    void polish(QPalette &palette) override;
    void polish(QWidget *widget) override; // the wheel takes the keyboard from nobody
    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override;
    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *answer) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &contents,
                           const QWidget *widget) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const override;

    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const override;
    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                            const QWidget *widget) const override;

private:
    bool flat() const;
};
