import { BillType } from '../../BillType';
import { SaleEditorSession } from '../screen/SaleEditorSession';

/** The editor in its second layout has a picker of its own. */
export class SaleEditorSessionV2 extends SaleEditorSession {
  override openGoodsPicker = () => {
    this.navigation.navigate('GoodsAddView', {
      billType: BillType.SALE,
      store: this.store,
      saleTrackingSource: 'browse',
    });
  };
}
