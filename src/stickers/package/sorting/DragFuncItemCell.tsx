import { IconConfigs } from '../../../components/icons/IconConfigs';
import { IconFont } from '../../../components/icons/IconFont';
import { FuncItemCell, type FuncItemCellProps } from './FuncItemCell';

/** A function that the sticker has: a long press lifts the row. */
export const DragFuncItemCell = <Type extends string>(props: FuncItemCellProps<Type>) => (
  <FuncItemCell hasAdd {...props}>
    <IconFont {...IconConfigs.drag} />
  </FuncItemCell>
);
