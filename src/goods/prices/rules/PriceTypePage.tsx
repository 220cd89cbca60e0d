import { type ReactNode, useEffect } from 'react';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormFooter } from '../../../components/form/FormFooter';
import { FormScroll } from '../../../components/form/FormScroll';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { EmptyView } from '../../../components/list/EmptyView';
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { GoodsPropsAdjustApi } from '../../props/GoodsPropsAdjustApi';
import type { PriceType } from '../PriceTypeStore';
import type { PriceTypeState } from './PriceTypeState';

/** The editor of the chosen price type; nothing, where its record can't be read. */
export function openPriceType<Store>(make: (record: PriceType) => Store): Store | undefined {
  const { selectedItem } = stores.priceTypeStore;
  try {
    return selectedItem && make(selectedItem);
  } catch {
    return undefined;
  }
}

async function tellFromNowOn(navigation: ScreenProps['navigation'], codeValue: unknown) {
  const asked = GoodsPropsAdjustApi.countOtherPrices({ jsonParam: { codeValue } });
  const count = await asked.then(({ data }) => Number(data.val)).catch(() => 0);
  const mayChangeMany = PermissionSvc.hasPermission(Features.goods.batchAdjustPrice);
  const changeMany = () =>
    navigation.navigate('GoodsBatchOptionsScreen', { first: 'batchAdjustPrice' });
  // It would lie over the message.
  Toast.dismiss();
  AppAlert.alert(
    t('priceRuleFromNowOn'),
    count > 0 ? t('goodsWithOtherPrices', { count }) : t('goodsKeepPrices'),
    [
      { text: t('iKnow') },
      ...(mayChangeMany ? [{ text: t('batchAdjustPrice'), onPress: changeMany }] : []),
    ],
    { belongsTo: 'session' },
  );
}

interface Props extends ScreenProps {
  store?: PriceTypeState;
  children: ReactNode;
}

/** Header, saving and the question before leaving of both editors. */
export function PriceTypePage({ store, children, navigation, route }: Props) {
  const hasChanges = () => Boolean(store?.isTouched);
  const leave = useUnsavedWork({ navigation, route, hasChanges });
  const firstSteps = NewbieTaskManager.shared();
  useEffect(() => {
    if (!store?.autoCountSalesPrice) return;
    NewbieTaskManager.shared().report('setSalesPriceRatioAddRule', 'setSalesPriceRatioAutoCalc');
  }, [store]);

  async function save() {
    endEditing();
    const hasNewRule = store?.hasNewRule;
    try {
      if (!(await store?.save())) return;
      navigation.goBack();
      // Without a ratio nothing was learned about one.
      if (store?.autoCountSalesPrice) {
        firstSteps.report('setSalesPriceRatioAutoCalc', 'setSalesPriceRatioDone');
      }
      if (hasNewRule) tellFromNowOn(navigation, store?.codeValue);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('editPriceType')}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      {store ? (
        <DuoContentSafeAreaView>
          <FormScroll>{children}</FormScroll>
          <NewbieTaskWrapper taskStepKey="setSalesPriceRatioDone" isAbove autoDone={false}>
            <FormFooter text={t('save')} onClick={save} />
          </NewbieTaskWrapper>
          <CustomKeyboardToolbar />
        </DuoContentSafeAreaView>
      ) : (
        <EmptyView desc={t('priceTypeUnreadable')} />
      )}
    </Page>
  );
}
