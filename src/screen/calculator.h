// The calculator and the calendar that a right click on an input opens beside it. What is chosen there counts as
// typed; Esc, or the value that stood there before, leaves the input as it was.
#pragma once

#include "tables/date.h"

class Entry;

void openCalculator(Entry &figure);
void openCalendar(Entry &day);

// With which day calendars begin where none is typed yet: that of the filing in force.
void beginCalendarsWith(Date reportDate);
