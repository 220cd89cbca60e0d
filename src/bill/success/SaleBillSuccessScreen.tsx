import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillSuccessScreen } from './BillSuccessScreen';
import type { SuccessParams } from './SuccessPage';

/** The result of a sale that was paid over its editor, in the same place. */
export const SaleBillSuccessScreen = (props: ScreenProps<SuccessParams>) => (
  <BillSuccessScreen {...props} isSheet />
);
