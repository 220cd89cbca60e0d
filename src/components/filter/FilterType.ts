/** The kinds of items of the slide-in filter panel. */
export enum FilterType {
  DropDownType = 1,
  DateType = 2,
  InputType = 3,
  RangeInput = 4,
  RadioType = 5,
  MultiSelectType = 6,
  CheckBoxType = 7,
  MultiSelectShop = 8,
  Spu = 9,
  GoodsClass = 10,
  CustomerType = 11,
  CustomerLabelType = 12,
  ColorSize = 13,
}
