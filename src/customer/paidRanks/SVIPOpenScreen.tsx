import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import { OnlinePayInvitation } from '../../finance/onlinePay/OnlinePayInvitation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPayPage } from '../pay/CustomerPayPage';
import { settlePayment } from '../pay/settlePayment';
import { tellRefusedPayment } from '../pay/tellRefusedPayment';
import { SVIPOpenStore } from './SVIPOpenStore';
import { SVIPRankItemView } from './SVIPRankItemView';

interface Params {
  svipRankId: number;
  compId?: number;
}

/** Sells a customer a paid rank; whatever comes of the payment, the page is left with the sale. */
export const SVIPOpenScreen = observer(function SVIPOpenScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { svipRankId, compId } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(
    () => new SVIPOpenStore(svipRankId, compId ? { id: compId } : undefined),
  );
  const { rankItem } = store;

  async function confirm() {
    const isSameSession = captureSession();
    const isOpen = () =>
      isSameSession() && navigation.getState().routes.some(({ key }) => key === route.key);
    try {
      const { data, isPaid } = await settlePayment(store);
      if (!isOpen()) return;
      const summary = { data, rankName: rankItem?.name };
      if (isPaid) navigation.replace('SVIPOpenSuccessScreen', summary);
      else navigation.replace('SVIPRankOpenRecordDetailScreen', { orderId: data.val });
    } catch (error) {
      if (isSameSession()) tellRefusedPayment(error);
    }
  }

  return (
    <CustomerPayPage {...props} store={store} title={t('openPaidRankTitle')} onConfirm={confirm}>
      {rankItem ? (
        <View style={styles.rank}>
          <FormEditorCell title={t('paidRank')} value={rankItem.name} readOnly />
          <View style={styles.benefits}>
            <SVIPRankItemView rank={rankItem} />
          </View>
        </View>
      ) : null}
      <OnlinePayInvitation />
    </CustomerPayPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    rank: { marginTop: 10, backgroundColor: theme.colors.qk_secondaryBackgroundColor },
    benefits: { paddingHorizontal: 10 },
  });
}
