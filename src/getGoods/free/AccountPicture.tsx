import { observer } from 'mobx-react-lite';
import { ReportingImage } from '../../components/picture/ReportingImage';
import { stores } from '../../core/stores';

/** The shop's logo, round. */
export const AccountPicture = observer(function AccountPicture({ size }: { size: number }) {
  return (
    <ReportingImage
      source={stores.shopManageStore.detail.logoUrl}
      defaultSource={require('../../resource/img/appMarket/getGoods/shop_default.png')}
      style={{ width: size, height: size, borderRadius: size / 2 }}
    />
  );
});
