import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BillDetailItem } from '../../bill/editor/BillDetailItem';
import { BillEditorHeader } from '../../bill/editorPage/BillEditorHeader';
import { BillEditorPage } from '../../bill/editorPage/BillEditorPage';
import { BillGoodsList } from '../../bill/editorPage/BillGoodsList';
import { BillParticulars } from '../../bill/editorPage/BillParticulars';
import { editorTitle } from '../../bill/editorPage/editorTitle';
import { GoodsButtons } from '../../bill/editorPage/GoodsButtons';
import { useBillEditorPage } from '../../bill/editorPage/useBillEditorPage';
import { MaxDetailsCountLimitItem } from '../../bill/footer/MaxDetailsCountLimitItem';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type CheckEditorParams, CheckEditorSession } from './CheckEditorSession';
import { CheckedLineRow, CheckedStyleRows } from './CheckRows';

/** Counts goods for a plan. */
export const CheckBillEditor = observer(function CheckBillEditor(
  props: ScreenProps<CheckEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new CheckEditorSession(navigation, route));
  const { store, isReady } = editor;
  const leave = useBillEditorPage(editor, props);
  const rows: (BillDetailItem | (typeof store.sections)[number])[] =
    store.mode === 'SKU' ? store.detailItems : store.sections;

  return (
    <BillEditorPage
      navigation={navigation}
      route={route}
      ready={editor.duoBillSceneReady && editor.knowsChecked}
      onOpenGoods={editor.openGoodsPicker}
      header={
        <BillEditorHeader
          navigation={navigation}
          navigationTitleItem={editorTitle(store, t('checkTitle'))}
          enableBackToHome="ask"
          onLeftClickHandler={leave}
        />
      }
    >
      <BillGoodsList
        rows={rows}
        isReady={isReady}
        renderItem={({ item }) =>
          item instanceof BillDetailItem ? (
            <CheckedLineRow editor={editor} line={item} />
          ) : (
            <CheckedStyleRows editor={editor} style={item.item} isOpen={item.data.length > 0} />
          )
        }
        header={<Head editor={editor} />}
        footer={<BillParticulars editor={editor} withoutDay />}
      />
      <TotalBottomView
        buttonTitle={t('save')}
        numTitle={t('checkNumTitle')}
        totalNum={store.totalNum}
        onPress={editor.save}
      />
    </BillEditorPage>
  );
});

interface Props {
  editor: CheckEditorSession;
}

const Head = observer(function Head({ editor }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.head}>
      <GoodsButtons onScan={editor.scan} onAdd={editor.openGoodsPicker} />
      <MaxDetailsCountLimitItem
        maxCount={stores.commonStore.maxCountOfBillCommitDetails}
        currCount={editor.store.alreadyAddedDetailsCount}
      />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    head: { marginBottom: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
