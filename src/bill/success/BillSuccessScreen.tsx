import { observer } from 'mobx-react-lite';
import { type ComponentProps, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { DuoBillSceneSuccessActions, type SuccessActions } from '../../duo/DuoBillSceneBridges';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import { OnlinePayInvitation } from '../../finance/onlinePay/OnlinePayInvitation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { backPress } from '../../platform/backPress';
import { usePrintKey } from '../../print/usePrintKey';
import { billKind } from '../billKinds';
import { SaleSheetFrame } from '../paying/sheet/SaleSheetFrame';
import { canShowcase, showcaseOrder } from '../showcase/showcaseOrder';
import { BillSuccessView } from './BillSuccessView';
import { followUpSave } from './followUpSave';
import { correctionOf, finishBilling, goBack, makeAnother, scansNextBill } from './leaveSavedBill';
import { NewCostsNotice } from './NewCostsNotice';
import { printGoodsTags } from './printGoodsTags';
import { previewSavedSale, printSavedBill } from './printSavedBill';
import { SavedInfo } from './SavedInfo';
import type { SuccessPage, SuccessParams } from './SuccessPage';
import { shareSavedSale } from './shareSavedSale';
import { successStoreOf } from './successStoreOf';
import { trackSavedSale } from './trackSavedSale';

interface Props extends ScreenProps<SuccessParams> {
  /** It lies over the editor, and closes at a tap beside it. */
  isSheet?: boolean;
}

/** Shows what was saved and leads on, with one tap, to the next bill. */
export const BillSuccessScreen = observer(function BillSuccessScreen(props: Props) {
  const { navigation, route, isSheet } = props;
  const { railWidth } = useDuoDisplay();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [page] = useState<SuccessPage>(() => {
    const { type, subtype, data } = route.params;
    return { navigation, route, store: successStoreOf(type, subtype, data) };
  });
  const { store } = page;
  const { title, isReturn, enableBillAgain, nextStep } = store;
  const { totalItems, keyItems, items } = store.dataSource;
  const bringsGoods = route.params.type === 'purchase' && !store.isOrder && !isReturn;

  useEffect(() => {
    followUpSave(page);
    // The page beneath is the payment of this bill: nobody may come back to it.
    return backPress.subscribe(() => {
      if (!navigation.isFocused()) return false;
      goBack(page);
      return true;
    });
  }, [navigation, page]);

  useScannedCodes(scansNextBill(page));

  function billAgain() {
    trackSavedSale(page, 'apply', 'bill_again', 'button');
    makeAnother(page);
  }

  const content = (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('billIsSaved')}
        onLeftClickHandler={() => goBack(page)}
      />
      <DuoBillSceneSuccessActions navigation={navigation}>
        {({ guard }) => (
          <>
            <ScrollView contentContainerStyle={styles.content}>
              {billKind(route.params.type).isSold ? <OnlinePayInvitation /> : null}
              <BillSuccessView title={title} isReturn={isReturn} />
              <SavedInfo totals={totalItems} rows={[...keyItems, ...items]} />
              <Tools page={page} guard={guard} />
              {nextStep && enableBillAgain ? (
                <View style={styles.tools}>
                  <Tool icon="jia" title={t('billAgain')} onPress={guard('billAgain', billAgain)} />
                </View>
              ) : null}
              {bringsGoods ? <NewCostsNotice data={route.params.data} /> : null}
            </ScrollView>
            <View style={[styles.bar, { paddingBottom: 14 + bottom }]}>
              <DebouncedTouchable
                style={styles.done}
                accessibilityRole="button"
                onPress={guard('done', () => finishBilling(page))}
              >
                <Text style={styles.doneText}>{t('done')}</Text>
              </DebouncedTouchable>
              {nextStep ? (
                <ConfirmButton
                  style={styles.again}
                  text={t(nextStep.title)}
                  onPress={guard('next', () => {
                    finishBilling(page);
                    nextStep.tell();
                  })}
                />
              ) : enableBillAgain ? (
                <ConfirmButton
                  style={styles.again}
                  text={t('billAgain')}
                  onPress={guard('billAgain', billAgain)}
                />
              ) : null}
            </View>
          </>
        )}
      </DuoBillSceneSuccessActions>
    </Page>
  );
  return isSheet ? (
    <SaleSheetFrame
      onPressBeside={({ nativeEvent }) => {
        // Who presses the rail is done with bills.
        if (nativeEvent.pageX < railWidth) finishBilling(page);
        else goBack(page);
      }}
    >
      {content}
    </SaleSheetFrame>
  ) : (
    content
  );
});

interface ToolsProps {
  page: SuccessPage;
  guard: SuccessActions['guard'];
}

/** What can still be done with the saved document. */
function Tools({ page, guard }: ToolsProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { showPrint, enablePrintTag } = page.store;
  const { type, isOrder, data } = page.route.params;
  // What is shared shows a sale: an order's id is none, or somebody else's.
  const canShare = billKind(type).isSold && !isOrder;
  const print = guard('print', () => printSavedBill(page));
  usePrintKey(() => showPrint && print());
  const correct = correctionOf(page);

  return (
    <View style={styles.tools}>
      {showPrint ? <Tool icon="danju-dayin" title={t('print')} onPress={print} /> : null}
      {correct ? (
        <Tool
          icon="danju-bianji"
          title={t('correctSavedBill')}
          onPress={guard('correct', correct)}
        />
      ) : null}
      {billKind(type).isSold ? (
        <Tool
          icon="ic_search"
          title={t('preview')}
          onPress={guard('preview', () => previewSavedSale(page))}
        />
      ) : null}
      {enablePrintTag ? (
        <Tool
          icon="danju-dayin2"
          title={t('printTag')}
          onPress={guard('printTag', () => printGoodsTags(page))}
        />
      ) : null}
      {canShare ? (
        <Tool
          icon="ic_share"
          title={t('share')}
          onPress={guard('share', () => shareSavedSale(page))}
        />
      ) : null}
      {type === 'sale' && canShowcase(data) ? (
        <Tool
          icon="danju-shaidan"
          title={t('showcaseOrder')}
          onPress={guard('showcase', () => showcaseOrder(data, 'success'))}
        />
      ) : null}
    </View>
  );
}

interface ToolProps {
  icon: ComponentProps<typeof IconFont>['name'];
  title: string;
  onPress: () => void;
}

function Tool({ icon, title, onPress }: ToolProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.tool} accessibilityRole="button" onPress={onPress}>
      <IconFont name={icon} size={20} color={colors.qk_secondaryInfoColor} />
      <Text style={styles.toolText}>{title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const button = { height: 52, borderRadius: 26 };
  return StyleSheet.create({
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', paddingBottom: 14 },
    tools: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'center',
      gap: 8,
      marginTop: 16,
      marginHorizontal: 14,
    },
    tool: {
      height: 44,
      minWidth: 100,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 8,
      paddingHorizontal: 14,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    toolText: text.value,
    bar: {
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      flexShrink: 0,
      flexDirection: 'row',
      gap: 12,
      padding: 14,
    },
    done: {
      ...button,
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    doneText: text.name,
    again: { ...button, flex: 2 },
  });
}
