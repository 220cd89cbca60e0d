import type { ScreenProps } from '../../navigation/ScreenProps';
import { SaleSheetFrame } from '../paying/sheet/SaleSheetFrame';
import { BillSuccessScreen } from './BillSuccessScreen';
import type { SuccessParams } from './SuccessPage';

/** The result of a sale that was paid over its editor, in the same place. */
export const SaleBillSuccessScreen = (props: ScreenProps<SuccessParams>) => (
  <SaleSheetFrame>
    <BillSuccessScreen {...props} />
  </SaleSheetFrame>
);
