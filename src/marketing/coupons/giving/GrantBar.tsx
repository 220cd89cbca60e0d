import { observer } from 'mobx-react-lite';
import { Text } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { TickedBar } from '../../../components/list/TickedBar';
import { useTheme } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { askCouponCount } from '../askCouponCount';
import { CouponCustomerRow } from './CouponCustomerRow';
import type { CouponCustomersStore } from './CouponCustomersStore';

interface Props {
  store: CouponCustomersStore;
  sendText: string;
  onSend: () => void;
}

/** Below the customers of a coupon: how many get it, and how many of it each of them. */
export const GrantBar = observer(function GrantBar({ store, sendText, onSend }: Props) {
  const askCount = () =>
    askCouponCount(t('singlePeoSendNumber'), store.grantNum, (num) => store.setGrantNum(num));
  return (
    <TickedBar
      ticked={store.ticked}
      rows={store.dataSource}
      all="matching"
      total={store.total}
      action={sendText}
      onPress={onSend}
      renderItem={({ item }) => <CouponCustomerRow store={store} customer={item} />}
    >
      <Touchable hitSlop={10} accessibilityRole="button" onPress={askCount}>
        <Text style={texts(useTheme()).link}>{t('couponsForEach', { num: store.grantNum })}</Text>
      </Touchable>
    </TickedBar>
  );
});
