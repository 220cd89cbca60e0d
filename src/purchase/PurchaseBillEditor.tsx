import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { openWhatToOrder } from '../ai/operations/whatToOrder';
import { BillGoodsList } from '../bill/editorPage/BillGoodsList';
import { BillParticulars } from '../bill/editorPage/BillParticulars';
import { editorTitle } from '../bill/editorPage/editorTitle';
import { useBillEditorPage } from '../bill/editorPage/useBillEditorPage';
import { ResponsiveBillTotalSumDetailView } from '../bill/footer/ResponsiveBillTotalSumDetailView';
import { TotalBottomView } from '../bill/footer/TotalBottomView';
import { SuspendButton } from '../bill/pending/SuspendButton';
import { CustomKeyboardToolbar } from '../components/form/CustomKeyboardToolbar';
import { Touchable } from '../components/form/Touchable';
import { useLayout } from '../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { seesCosts } from '../core/rights/seesCosts';
import { t } from '../core/texts/i18n';
import { DuoBillSceneEditorBridge } from '../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../navigation/ScreenProps';
import { confirmPurchase } from './confirmPurchase';
import { type PurchaseEditorParams, PurchaseEditorSession } from './PurchaseEditorSession';
import { PurchaseListHeader } from './PurchaseListHeader';
import { PurchaseRow, type PurchaseRowItem } from './PurchaseRow';
import { isPaidHere } from './saveUnpaid';
import { suspendPurchase } from './suspendPurchase';

/** From here on the particulars of the bill stand beside its goods. */
const WIDE = 900;

/** Enters what a supplier brings or takes back, or what is ordered from him. */
export const PurchaseBillEditor = observer(function PurchaseBillEditor(
  props: ScreenProps<PurchaseEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [editor] = useState(() => new PurchaseEditorSession(navigation, route));
  const { store, isReady } = editor;
  const leave = useBillEditorPage(editor, props);
  const isWide = useLayout().width >= WIDE;
  const rows: PurchaseRowItem[] = store.mode === 'SKU' ? store.detailItems : store.sections;
  const particulars = {
    header: <PurchaseListHeader editor={editor} />,
    footer: <BillParticulars editor={editor} />,
  };

  return (
    <View style={styles.page}>
      <DuoBillSceneEditorBridge
        navigation={navigation}
        route={route}
        ready={editor.duoBillSceneReady && (!store.isWr || Boolean(store.customer))}
        onOpenGoods={editor.openGoodsPicker}
      />
      <Header editor={editor} onBack={leave} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.body}>
          <BillGoodsList
            rows={rows}
            renderItem={({ item }) => <PurchaseRow editor={editor} row={item} isWide={isWide} />}
            isReady={isReady}
            header={isWide ? null : particulars.header}
            footer={isWide ? null : particulars.footer}
            otherWay={store.isWr ? undefined : <WhatToOrder navigation={navigation} />}
          />
          {isWide ? (
            <ScrollView style={styles.side} keyboardShouldPersistTaps="handled">
              {particulars.header}
              {particulars.footer}
            </ScrollView>
          ) : null}
        </View>
        <Foot editor={editor} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
});

function WhatToOrder({ navigation }: Pick<ScreenProps, 'navigation'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable accessibilityRole="button" hitSlop={12} onPress={() => openWhatToOrder(navigation)}>
      <Text style={styles.link}>{t('replenishSuggestions')}</Text>
    </Touchable>
  );
}

interface Props {
  editor: PurchaseEditorSession;
}

const Header = observer(function Header({ editor, onBack }: Props & { onBack: () => void }) {
  const { store, navigation, routeKey } = editor;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const title = store.isWr ? 'returnBill' : store.isOrder ? 'aPurchaseOrder' : 'aPurchase';
  const canSuspend = store.type !== 'edit' && !store.isOrder;
  return (
    <NavigationHeaderWithRoute
      navigation={navigation}
      duoRail={canSuspend}
      duoOwnerId={routeKey}
      backgroundColor={colors.chromeColor}
      navigationTitleItem={editorTitle(store, t(title))}
      themeStyle="light-content"
      titleItemTextStyle={styles.light}
      statusBarStyle="light-content"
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

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    link: texts(theme).link,
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    light: { color: colors.qk_depthBgInfoColor },
    body: { flex: 1, flexDirection: 'row' },
    side: {
      width: 360,
      flexGrow: 0,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
  });
}
