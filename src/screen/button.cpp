// The buttons of windows.
#include "screen/button.h"

#include "screen/messages.h"

#include <QPushButton>
#include <QShortcutEvent>

namespace {

// The toolkit lets an access key click after a moment: keys typed meanwhile would overtake the command.
class Button : public QPushButton
{
public:
    using QPushButton::QPushButton;

protected:
    bool event(QEvent *event) override
    {
        if (event->type() != QEvent::Shortcut || static_cast<QShortcutEvent *>(event)->isAmbiguous())
            return QPushButton::event(event);
        click();
        return true;
    }
};

} // namespace

QString captionOf(QString name)
{
    if (!name.contains('&'))
        name.prepend('&');
    const int first = name.startsWith('&') ? 1 : 0;
    name[first] = name[first].toUpper();
    return name;
}

QPushButton *makeButton(QWidget *window, const QString &caption, const std::function<void()> &run)
{
    auto *button = new Button(caption, window);
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::TabFocus);
    QObject::connect(button, &QPushButton::clicked, window, [window, run] { guarded(window, run); });
    return button;
}
