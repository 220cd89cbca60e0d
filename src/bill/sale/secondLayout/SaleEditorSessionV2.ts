import { BillType } from '../../BillType';
import { SaleEditorSession } from '../screen/SaleEditorSession';

/** The editor in its second layout stays beneath whatever it opens, and has a picker of its own. */
export class SaleEditorSessionV2 extends SaleEditorSession {
  protected override readonly explainsTotal = false;

  override openSuspendedBills(custId: number) {
    const params = { billType: BillType.SALE, custId, from: 'padBill' };
    this.navigation.navigate('BillPendingScreen', params);
  }

  override openGoodsPicker = () => {
    this.navigation.navigate('GoodsAddView', {
      billType: BillType.SALE,
      store: this.store,
      saleTrackingSource: 'browse',
    });
  };
}
