// The layout of a form whose amounts are wholes and their parts: a line each, in two columns. The fields
// that stand `below` make one line under them.
#pragma once

#include "screen/forminputs.h"

// `buttonOf` makes the button of a command. It stands beside all the lines that name it one after the other.
QLayout *layOutLedger(FormInputs &inputs, const std::function<QWidget *(const QString &command)> &buttonOf);
