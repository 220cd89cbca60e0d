import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Text } from 'react-native';
import { openWhatToOrder } from '../ai/operations/whatToOrder';
import { BillEditorHeader } from '../bill/editorPage/BillEditorHeader';
import { BillEditorPage } from '../bill/editorPage/BillEditorPage';
import { BillParticulars } from '../bill/editorPage/BillParticulars';
import { editorTitle } from '../bill/editorPage/editorTitle';
import { GoodsAndParticulars } from '../bill/editorPage/GoodsAndParticulars';
import { useBillEditorPage } from '../bill/editorPage/useBillEditorPage';
import { ResponsiveBillTotalSumDetailView } from '../bill/footer/ResponsiveBillTotalSumDetailView';
import { TotalBottomView } from '../bill/footer/TotalBottomView';
import { SuspendButton } from '../bill/pending/SuspendButton';
import { Touchable } from '../components/form/Touchable';
import { useTheme } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { seesCosts } from '../core/rights/seesCosts';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { confirmPurchase } from './confirmPurchase';
import { type PurchaseEditorParams, PurchaseEditorSession } from './PurchaseEditorSession';
import { PurchaseListHeader } from './PurchaseListHeader';
import { PurchaseRow, type PurchaseRowItem } from './PurchaseRow';
import { isPaidHere } from './saveUnpaid';
import { suspendPurchase } from './suspendPurchase';

/** Enters what a supplier brings or takes back, or what is ordered from him. */
export const PurchaseBillEditor = observer(function PurchaseBillEditor(
  props: ScreenProps<PurchaseEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new PurchaseEditorSession(navigation, route));
  const { store, isReady } = editor;
  const leave = useBillEditorPage(editor, props);
  const rows: PurchaseRowItem[] = store.mode === 'SKU' ? store.detailItems : store.sections;
  return (
    <BillEditorPage
      navigation={navigation}
      route={route}
      ready={editor.duoBillSceneReady && (!store.isWr || Boolean(store.customer))}
      onOpenGoods={editor.openGoodsPicker}
      header={<Header editor={editor} onBack={leave} />}
    >
      <GoodsAndParticulars
        rows={rows}
        renderRow={(row, isWide) => <PurchaseRow editor={editor} row={row} isWide={isWide} />}
        isReady={isReady}
        header={<PurchaseListHeader editor={editor} />}
        footer={<BillParticulars editor={editor} />}
        otherWay={store.disablePositiveGoods ? undefined : <WhatToOrder navigation={navigation} />}
      />
      <Foot editor={editor} />
    </BillEditorPage>
  );
});

function WhatToOrder({ navigation }: Pick<ScreenProps, 'navigation'>) {
  const { link } = texts(useTheme());
  return (
    <Touchable accessibilityRole="button" hitSlop={12} onPress={() => openWhatToOrder(navigation)}>
      <Text style={link}>{t('replenishSuggestions')}</Text>
    </Touchable>
  );
}

interface Props {
  editor: PurchaseEditorSession;
}

const Header = observer(function Header({ editor, onBack }: Props & { onBack: () => void }) {
  const { store, navigation, routeKey } = editor;
  const purchase = store.disablePositiveGoods ? 'aPurchaseReturn' : 'aPurchase';
  const title = store.isWr ? 'returnBill' : store.isOrder ? 'aPurchaseOrder' : purchase;
  const canSuspend = store.type !== 'edit' && !store.isOrder;
  return (
    <BillEditorHeader
      navigation={navigation}
      duoRail={canSuspend}
      duoOwnerId={routeKey}
      navigationTitleItem={editorTitle(store, t(title))}
      enableBackToHome="ask"
      onLeftClickHandler={onBack}
      renderDuoNavigationRightItem={({ placement }) =>
        canSuspend ? (
          <SuspendButton
            store={store}
            navigation={navigation}
            isInRail={placement === 'rail'}
            onSuspend={() => suspendPurchase(editor)}
          />
        ) : null
      }
    />
  );
});

const Foot = observer(function Foot({ editor }: Props) {
  const { store } = editor;
  const paid = store.isReturn ? 'goPaying' : store.isOrder ? 'nextStep' : 'goPayingOut';
  return (
    <>
      <TotalBottomView
        buttonTitle={t(isPaidHere(store) ? paid : 'save')}
        totalNum={store.totalNum}
        totalSum={seesCosts() ? store.salesMoney : undefined}
        onPress={() => confirmPurchase(editor)}
        taskStepKey={store.totalNum ? 'createPurBackBillToPay' : undefined}
        onTitleInfoClick={() => store.setIsTotalSumDetailViewVisible(true)}
      />
      <ResponsiveBillTotalSumDetailView
        visible={store.isTotalSumDetailViewVisible}
        items={store.totalSumDetailItems}
        onDismiss={() => store.setIsTotalSumDetailViewVisible(false)}
      />
    </>
  );
});
