// The flat controls for desktops without a style of their own.
#include "screen/look.h"

#include <QApplication>
#include <QPainter>
#include <QPushButton>
#include <QStyleOption>

namespace {

constexpr qreal corner = 4;

// The first colour, moved towards the second by this many hundredths.
QColor mixed(const QColor &from, const QColor &to, int part)
{
    // 0 gives the first colour and 100 the second. From 239 towards 31 by 24: -208 * 24 / 100 is
    // -49, so 190. Multiplying before dividing keeps the whole numbers from losing the share.
    const auto mix = [part](int a, int b) { return a + (b - a) * part / 100; };
    return {mix(from.red(), to.red()), mix(from.green(), to.green()), mix(from.blue(), to.blue())};
}

// The window's colour with some of its text's in it: darker on a light desktop, lighter on a dark one.
QColor shade(const QStyleOption &option, int part)
{
    // The text's colour is always the active one, so a disabled control's paler text doesn't thin
    // its edges too; drawButton() picks a smaller part for that.
    return mixed(option.palette.color(QPalette::Window), option.palette.color(QPalette::Active, QPalette::WindowText),
                 part);
}

QColor accent(const QStyleOption &option)
{
    // The active group by name: Look::polish() makes the inactive highlight very pale, and edges
    // would fade with it when the window loses the keyboard.
    return option.palette.color(QPalette::Active, QPalette::Highlight);
}

void drawBox(QPainter &painter, const QRectF &rect, const QBrush &fill, const QColor &edge, qreal width = 1)
{
    // Pen, brush and smoothing are put back afterwards, since the caller goes on with the same
    // painter.
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(edge, width));
    painter.setBrush(fill);
    // A pen paints half its width on either side of the line, so the line moves in by that half
    // and the edge stays within `rect`. In a box of 100 by 30, a width of 2 draws along 98 by 28.
    painter.drawRoundedRect(rect.adjusted(width / 2, width / 2, -width / 2, -width / 2), corner, corner);
    painter.restore();
}

// A box whose edge shows whether it has the cursor.
void drawControlBox(QPainter &painter, const QStyleOption &option, const QBrush &fill, const QColor &edge)
{
    const bool focus = option.state & QStyle::State_HasFocus;
    // The thicker edge grows inwards, so taking the cursor moves nothing around the control.
    drawBox(painter, option.rect, fill, focus ? accent(option) : edge, focus ? 2 : 1);
}

void drawButton(QPainter &painter, const QStyleOption &option)
{
    // Null when the option is of another kind; the button is then drawn as one that isn't the
    // default.
    const auto *button = qstyleoption_cast<const QStyleOptionButton *>(&option);
    const bool enabled = option.state & QStyle::State_Enabled;
    const bool leads = enabled && button != nullptr && button->features & QStyleOptionButton::DefaultButton;
    // Pressed or switched on wins over the mouse being above, which counts only while the button
    // is enabled.
    const int touch = option.state & (QStyle::State_Sunken | QStyle::State_On) ? 16
                      : enabled && option.state & QStyle::State_MouseOver      ? 6
                                                                               : 0;
    // The parts add up: a default button is tinted by 10, by 16 under the mouse and by 26 when
    // pressed.
    const QColor fill = mixed(option.palette.color(QPalette::Base), accent(option), touch + (leads ? 10 : 0));
    drawControlBox(painter, option, fill, leads ? accent(option) : shade(option, enabled ? 24 : 12));
}

void drawEntry(QPainter &painter, const QStyleOption &option)
{
    // A field that is only read stays close to the window's colour and shows no focus edge, even
    // when it has the cursor.
    if (option.state & QStyle::State_ReadOnly)
        drawBox(painter, option.rect, shade(option, 4), shade(option, 9));
    else
        drawControlBox(painter, option, option.palette.base(), shade(option, 24));
}

void drawCaption(QPainter &painter, const QStyleOption &option)
{
    const QRect &rect = option.rect;
    painter.fillRect(rect, option.palette.window());
    // bottom() and right() of a QRect are the last pixels inside it, so both lines lie within the
    // section.
    painter.fillRect(rect.left(), rect.bottom(), rect.width(), 1, shade(option, 18));
    // Stops 5 pixels short of either end: in a section 30 high, the line is 20 long.
    painter.fillRect(rect.right(), rect.top() + 5, 1, rect.height() - 10, shade(option, 12));
}

} // namespace

QColor readable(const QColor &colour)
{
    // Judged by the background of fields and lists, on a scale from 0 to 255.
    const bool dark = QApplication::palette().color(QPalette::Base).lightness() < 128;
    // Hue stays, strong colours are toned down to 210, and lightness becomes 180 whatever it was,
    // so a dark red and a light red come out alike. A grey has hue -1 and saturation 0, and stays
    // grey.
    return dark ? QColor::fromHsl(colour.hslHue(), std::min(colour.hslSaturation(), 210), 180) : colour;
}

bool Look::flat() const
{
    return baseStyle()->name() == "fusion"; // what the toolkit falls back on
}

void Look::polish(QPalette &palette)
{
    // First, so that the colours set below aren't overwritten by the base style.
    QProxyStyle::polish(palette);
    if (!flat() || palette.color(QPalette::Window) != QColor(0xefefef)) // the desktop has colours of its own
        return;
    // Set for all groups. It also makes the test above fail when the same palette comes by again,
    // so it isn't changed twice.
    palette.setColor(QPalette::Window, 0xf6f7f9);
    palette.setColor(QPalette::AlternateBase, 0xf6f8fa);
    palette.setColor(QPalette::Midlight, 0xdfe2e6);
    palette.setColor(QPalette::Disabled, QPalette::Base, 0xf6f7f9);
    palette.setColor(QPalette::Active, QPalette::Highlight, 0x1f6fc5);
    // A selection in a window without the keyboard turns pale, which is why its text is made dark
    // below; light text would vanish on it.
    palette.setColor(QPalette::Inactive, QPalette::Highlight, 0xd5e3f4);
    for (const auto group : {QPalette::Active, QPalette::Inactive})
        for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
            palette.setColor(group, role, 0x1f2328);
    palette.setColor(QPalette::Inactive, QPalette::HighlightedText, 0x1f2328);
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, 0x9aa0a8);
}

void Look::polish(QWidget *widget)
{
    QProxyStyle::polish(widget);
    // StrongFocus still takes Tab and clicks and leaves out only the wheel. Widgets with another
    // policy keep it.
    if (widget->focusPolicy() == Qt::WheelFocus)
        widget->setFocusPolicy(Qt::StrongFocus);
}

int Look::pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const
{
    const int usual = QProxyStyle::pixelMetric(metric, option, widget);
    if (metric != PM_FocusFrameHMargin && metric != PM_HeaderMargin)
        return usual;
    // Added under any desktop style, as flat() isn't asked. A margin of 2 becomes 4 in a crowded
    // grid and 7 elsewhere, also where no widget is given or the property was never set.
    return usual + (widget != nullptr && widget->property("crowded").toBool() ? 2 : 5); // a grid of many columns
}

int Look::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget, QStyleHintReturn *answer) const
{
    // Stands before the test for flat(), so it holds under every style.
    if (hint == SH_MenuBar_AltKeyNavigation) // Alt alone is a slip; with a letter it opens a menu
        return 0;
    if (flat() && (hint == SH_EtchDisabledText || hint == SH_DialogButtonBox_ButtonsHaveIcons))
        return 0;
    return QProxyStyle::styleHint(hint, option, widget, answer);
}

QSize Look::sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &contents,
                             const QWidget *widget) const
{
    const QSize usual = QProxyStyle::sizeFromContents(type, option, contents, widget);
    // Added to what the base style works out: a button of 80 by 24 becomes 88 by 26.
    return flat() && type == CT_PushButton ? usual + QSize(8, 2) : usual;
}

QIcon Look::standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const
{
    if (flat() && icon == SP_MessageBoxWarning)
        return QIcon(":/icons/notice.svg");
    if (flat() && icon == SP_MessageBoxInformation)
        return QIcon(":/icons/information.svg");
    if (flat() && icon == SP_MessageBoxQuestion)
        return QIcon(":/icons/question.svg");
    return QProxyStyle::standardIcon(icon, option, widget);
}

void Look::drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                         const QWidget *widget) const
{
    // Null for options that describe no frame, so it is tested before its line width is read.
    // Entries with a line width of 0 go to the base style, which keeps a box from being drawn
    // inside another control's.
    const auto *frame = qstyleoption_cast<const QStyleOptionFrame *>(option);
    if (!flat())
        QProxyStyle::drawPrimitive(element, option, painter, widget);
    else if (element == PE_PanelButtonCommand)
        drawButton(*painter, *option);
    else if (element == PE_PanelLineEdit && frame != nullptr && frame->lineWidth > 0)
        drawEntry(*painter, *option);
    else if (element != PE_FrameFocusRect || qobject_cast<const QPushButton *>(widget) == nullptr) // its edge tells
        QProxyStyle::drawPrimitive(element, option, painter, widget);
    // After the chain above, so the ring lies over the box that the base style has drawn.
    if (flat() && element == PE_IndicatorCheckBox && (option->state & State_HasFocus)) { // whichever key led here
        painter->setPen(QPen(option->palette.color(QPalette::Active, QPalette::Highlight), 2));
        painter->setBrush(Qt::NoBrush);
        // Moved in by 1, half the pen's width, so that the ring stays inside the indicator's own
        // area.
        painter->drawRect(option->rect.adjusted(1, 1, -1, -1));
    }
}

void Look::drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const
{
    // Only the background of a section is replaced; its text and sort arrow are other elements and
    // still come from the base style.
    if (flat() && element == CE_HeaderSection)
        drawCaption(*painter, *option);
    else
        QProxyStyle::drawControl(element, option, painter, widget);
}

void Look::drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                              const QWidget *widget) const
{
    if (!flat() || control != CC_ScrollBar)
        return QProxyStyle::drawComplexControl(control, option, painter, widget);
    // Covers the whole bar, and only the slider is drawn on it: no groove and no arrow buttons.
    painter->fillRect(option->rect, option->palette.base());
    const QColor colour = shade(*option, option->state & (State_MouseOver | State_Sunken) ? 42 : 24);
    // The base style still decides where the slider is, so the drawn one matches the one that the
    // mouse takes hold of.
    const QRect slider = subControlRect(control, option, SC_ScrollBarSlider, widget);
    // Drawn 3 pixels smaller on each side: a slider 14 wide shows as 8, but can be grabbed over
    // all 14.
    drawBox(*painter, slider.adjusted(3, 3, -3, -3), colour, colour);
}
