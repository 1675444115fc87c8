// Lets the user drag the height of a grid's rows, all alike, and that of its captions, each at its lower
// edge. The column that takes the room that is left does so until he drags its width.
#pragma once

class QTableView;

void makeSizesDraggable(QTableView &grid);
