import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { useLayout } from '../../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { DuoBillSceneEditorBridge } from '../../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BillGoodsList } from '../../editorPage/BillGoodsList';
import { useBillEditorPage } from '../../editorPage/useBillEditorPage';
import { ResponsiveBillTotalSumDetailView } from '../../footer/ResponsiveBillTotalSumDetailView';
import { TotalBottomView } from '../../footer/TotalBottomView';
import { ActivityPriceWarning } from './ActivityPriceWarning';
import { checkAvailableThenPay, onBottomButtonClick } from './onBottomButtonClick';
import { SaleBillV2Footer } from './SaleBillV2Footer';
import type { SaleEditorParams } from './SaleEditor';
import { SaleEditorHeader } from './SaleEditorHeader';
import { SaleEditorSession } from './SaleEditorSession';
import { SaleListFooter } from './SaleListFooter';
import { SaleListHeader } from './SaleListHeader';
import { SaleRow } from './SaleRow';

/** From here on the particulars of the bill stand beside its goods. */
const WIDE = 900;

/** Makes a sale or a sale order and leads on to its payment. */
export const SaleBillEditor = observer(function SaleBillEditor(
  props: ScreenProps<SaleEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [editor] = useState(() => new SaleEditorSession(navigation, route));
  const leave = useBillEditorPage(editor, props);
  const isWide = useLayout().width >= WIDE;

  return (
    <View style={styles.page}>
      <DuoBillSceneEditorBridge
        navigation={navigation}
        route={route}
        ready={editor.duoBillSceneReady}
        onOpenGoods={() => editor.goSelectGoods(true)}
      />
      <SaleEditorHeader editor={editor} onBack={leave} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.body}>
          <Goods editor={editor} isWide={isWide} />
          {isWide ? (
            <ScrollView style={styles.side} keyboardShouldPersistTaps="handled">
              <SaleListHeader editor={editor} />
              <SaleListFooter editor={editor} />
            </ScrollView>
          ) : null}
        </View>
        <Foot editor={editor} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
});

interface Props {
  editor: SaleEditorSession;
}

const Foot = observer(function Foot({ editor }: Props) {
  const { store } = editor;
  return (
    <>
      <ActivityPriceWarning store={store} />
      {store.isOrder ? (
        <OrderFoot editor={editor} />
      ) : (
        <SaleBillV2Footer
          store={store}
          onPay={() => onBottomButtonClick(editor)}
          onAddGoods={editor.openGoodsPicker}
        />
      )}
    </>
  );
});

const OrderFoot = observer(function OrderFoot({ editor }: Props) {
  const { store } = editor;
  return (
    <>
      <TotalBottomView
        buttonTitle={t('goPaying')}
        totalNum={store.totalNum}
        totalSum={store.salesMoney}
        onPress={() => checkAvailableThenPay(editor)}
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

/** On a phone the particulars of the bill scroll with its goods. */
const Goods = observer(function Goods({ editor, isWide }: Props & { isWide: boolean }) {
  const { store, isReady } = editor;
  const rows = store.mode === 'SKU' ? store.saleSections : store.saleSpuSections;
  return (
    <BillGoodsList
      rows={rows as Parameters<typeof SaleRow>[0]['row'][]}
      renderItem={({ item }) => <SaleRow editor={editor} row={item} isWide={isWide} />}
      isReady={isReady}
      header={isWide ? null : <SaleListHeader editor={editor} />}
      footer={isWide ? null : <SaleListFooter editor={editor} />}
    />
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    body: { flex: 1, flexDirection: 'row' },
    side: {
      width: 360,
      flexGrow: 0,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
  });
}
