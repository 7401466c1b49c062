/*
 * Stores a record in its cell before the record's callback fills that cell, so `GetData` is
 * already current there; null just empties it.
 */
#include "ui/framework/lists/ScrollerData.h"

COMPONENT(ScrollerTileCellView);

void ScrollerTileCellView::SetData(std::shared_ptr<ScrollerDataBase> record) {
    data = record;
    if (record) record->dataPopulateCallback.Raise(*this, *record);
}
