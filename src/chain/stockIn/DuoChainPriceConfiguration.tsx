import { observer } from 'mobx-react-lite';
import type { ScreenProps } from '../../navigation/ScreenProps';
import {
  ChainGoodsStockInPriceEditorScreen,
  type PriceEditorParams,
} from './ChainGoodsStockInPriceEditorScreen';
import { salePriceTypes } from './salePriceTypes';

/** The price editor with the price types as they are now; a renamed or added one shows at once. */
const DuoChainPriceConfiguration = observer(function DuoChainPriceConfiguration(
  props: ScreenProps<PriceEditorParams>,
) {
  const types = salePriceTypes();
  const signature = JSON.stringify(types.map(({ codeValue, codeName }) => [codeValue, codeName]));
  return (
    <ChainGoodsStockInPriceEditorScreen
      {...props}
      duoSalePriceList={types}
      duoPriceListSignature={signature}
    />
  );
});

export default DuoChainPriceConfiguration;
