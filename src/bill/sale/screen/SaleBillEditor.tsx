import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { NoteLink } from '../../../components/form/NoteLink';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BillEditorPage } from '../../editorPage/BillEditorPage';
import { GoodsAndParticulars } from '../../editorPage/GoodsAndParticulars';
import { useBillEditorPage } from '../../editorPage/useBillEditorPage';
import { ResponsiveBillTotalSumDetailView } from '../../footer/ResponsiveBillTotalSumDetailView';
import { TotalBottomView } from '../../footer/TotalBottomView';
import { ActivityPriceWarning } from './ActivityPriceWarning';
import { MissedOffersNote } from './MissedOffersNote';
import { checkAvailableThenPay, onBottomButtonClick } from './onBottomButtonClick';
import { onwardTitle } from './onwardTitle';
import { SaleBillV2Footer } from './SaleBillV2Footer';
import type { SaleEditorParams } from './SaleEditor';
import { SaleEditorHeader } from './SaleEditorHeader';
import { SaleEditorSession } from './SaleEditorSession';
import { SaleListFooter } from './SaleListFooter';
import { SaleListHeader } from './SaleListHeader';
import { SaleRow } from './SaleRow';

/** Makes a sale or a sale order and leads on to its payment. */
export const SaleBillEditor = observer(function SaleBillEditor(
  props: ScreenProps<SaleEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new SaleEditorSession(navigation, route));
  const leave = useBillEditorPage(editor, props);
  return (
    <BillEditorPage
      navigation={navigation}
      route={route}
      ready={editor.duoBillSceneReady}
      onOpenGoods={() => editor.goSelectGoods(true)}
      header={<SaleEditorHeader editor={editor} onBack={leave} />}
    >
      <Goods editor={editor} />
      <Foot editor={editor} />
    </BillEditorPage>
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
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      {store.isRoundedApart ? (
        <View style={styles.note}>
          <NoteLink text={t('pricesRoundedApart')} />
        </View>
      ) : null}
      <MissedOffersNote order={store} />
      <TotalBottomView
        buttonTitle={t(onwardTitle(store))}
        totalNum={store.totalNum}
        totalSum={store.shownGoodsMoney}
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

const Goods = observer(function Goods({ editor }: Props) {
  const { store, isReady } = editor;
  const rows = store.mode === 'SKU' ? store.saleSections : store.saleSpuSections;
  return (
    <GoodsAndParticulars
      rows={rows as Parameters<typeof SaleRow>[0]['row'][]}
      renderRow={(row, isWide) => <SaleRow editor={editor} row={row} isWide={isWide} />}
      isReady={isReady}
      header={<SaleListHeader editor={editor} />}
      footer={<SaleListFooter editor={editor} />}
    />
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    // The goods end here.
    note: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
  });
}
