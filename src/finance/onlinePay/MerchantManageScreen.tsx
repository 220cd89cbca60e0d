/*
 * Lists the payment merchants and leads from each to its next step or its wallet, and from the
 * footer to a new one. The list lives in a store of this screen and is read anew on a payment
 * status event and on coming back, as the screens opened from here may have changed it. The bank
 * application shown above the list comes from the shared apply store instead.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { loadInBackground } from '../../core/loading/loadAgain';
import { EPayBankType } from '../../core/onlinePay/ePayStates';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { walletRights } from '../../core/rights/walletRights';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { FinH5Svc, JumpPages } from '../../message/FinH5Svc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { FlagCode } from './FlagCode';
import { MerchantCardItem } from './MerchantCardItem';
import { type MerchantRow, merchantApi } from './merchantApi';
import { merchantState } from './merchantState';
import { openOnlinePay } from './openOnlinePay';
import { PaymentMerchantStore } from './PaymentMerchantStore';

/** The merchants through whom the unit collects online, and its application at the bank. */
export const MerchantManageScreen = observer(function MerchantManageScreen({
  navigation,
}: ScreenProps) {
  // The initializer runs on the first render alone, so the list and its pages survive later
  // renders.
  const [store] = useState(() => new PaymentMerchantStore());
  const { commonStore, onlinePayApplyStore } = stores;
  const maySeeWallet = PermissionSvc.hasPermission(Features.wallet.main);

  // A stable function, so the effect below doesn't subscribe again with each render. Failures
  // become a message here because neither the event nor the return to the screen has anyone to
  // catch them.
  const reload = useCallback(() => store.reload().catch(showError), [store]);
  useEffect(() => EventBus.on(EventConst.EPaymentStatus, reload), [reload]);
  useWhenBack(reload);

  // Runs once on mounting. fetchApplyState() asks the bank just where no record is known yet, so
  // opening this screen repeatedly doesn't repeat a read that brought one.
  useEffect(() => {
    const { isOpen, bankType } = stores.commonStore.onlinePay;
    // Until payment is open, the application's row says how far it is.
    if (isOpen || bankType !== EPayBankType.CITIC) return;
    loadInBackground(() => stores.onlinePayApplyStore.fetchApplyState());
  }, []);

  // What goes along as merchantId is the row's id, not the merchantId printed on the card.
  function act({ id, state }: MerchantRow) {
    const { action } = merchantState(state);
    if (action) navigation.navigate(action.route, { merchantId: id });
  }

  async function openWallet({ id }: MerchantRow) {
    try {
      await withLoading(async () => {
        const { data } = await merchantApi.fetchPageParams({ subMerchantId: id });
        // The order counts: token and permission come after the spread, so they replace fields of
        // the same name in the fetched data.
        const params = { ...data, token: data.mockToken, permission: walletRights() };
        await FinH5Svc.getInstance().jumpTo(JumpPages.WALLET, navigation, params, true);
      });
    } catch (error) {
      showError(error);
    }
  }

  // The wallet needs both the right and a merchant in state Passed (3). With the right but state
  // Auditing (1), onWallet is undefined and the card leaves the button out.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('merchants')} />
      <DuoContentSafeAreaView>
        {commonStore.onlinePay.bankType === EPayBankType.CITIC ? (
          <ListViewTextArrowCell
            style={styles.bank}
            title={t('payApplication')}
            value={onlinePayApplyStore.applyStateDesc}
            tapHandler={openOnlinePay}
          />
        ) : null}
        <PagedList
          store={store}
          ItemSeparatorComponent={null}
          renderItem={({ item }) => (
            <MerchantCardItem
              merchant={item}
              onAction={act}
              onWallet={maySeeWallet && item.state === FlagCode.Passed ? openWallet : undefined}
            />
          )}
        />
        <FormFooter
          text={t('newMerchant')}
          onClick={() => navigation.navigate('EPaymentStepsScreen')}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  bank: { marginTop: 10 },
});
