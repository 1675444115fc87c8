// What the system changes of the user's own desktop theme: room beside the texts of grids.
#pragma once

#include <QProxyStyle>

class Look : public QProxyStyle
{
public:
    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override
    {
        const int usual = QProxyStyle::pixelMetric(metric, option, widget);
        return metric == PM_FocusFrameHMargin || metric == PM_HeaderMargin ? usual + 5 : usual;
    }
};
