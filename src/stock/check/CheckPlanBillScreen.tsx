import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hidesStock } from '../../bill/hidesStock';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckApi } from './CheckApi';
import { stockText } from './CheckBillEditorStore';
import { CheckGoodsCell } from './CheckGoodsCell';
import type { CheckPlanDetailStore } from './CheckPlanDetailStore';
import { type CheckedLine, type LoadedCheck, PlanState } from './checkPlans';
import { editableCheck, openCheckEditor } from './openCheckEditor';
import { isOwnPlan } from './planActions';
import { useCheckUpdates } from './useCheckUpdates';

interface Params {
  billId: number;
  /** The plan from whose page it was opened; there it can be changed. */
  plan?: CheckPlanDetailStore;
}

/** What one person counted. */
export const CheckPlanBillScreen = observer(function CheckPlanBillScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { billId, plan } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [bill, setBill] = useState<LoadedCheck>();

  const load = useCallback(async () => {
    const { data } = await CheckApi.fetchCheckBillDetail({ jsonParam: { id: billId } });
    setBill(data);
    return data;
  }, [billId]);
  const { unread } = useReading(load, { subject: billId });
  useCheckUpdates(load);

  function edit() {
    if (!bill || !plan || !isOwnPlan(plan)) return;
    openCheckEditor(navigation, plan, {
      bill: editableCheck(bill),
      readAnew: async () => editableCheck(await load()),
    });
  }

  async function remove() {
    if (!bill || !plan || !isOwnPlan(plan)) return;
    const { id, ver } = bill;
    const message = t('deleteCheckBillTips');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() => plan.deleteCheckBill({ id, ver }));
      if (navigation.isFocused()) navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  const canChange =
    bill?.flag === 1 &&
    plan?.checkBasicInfo.flag === PlanState.open &&
    PermissionSvc.hasPermission(Features.check.add);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={bill?.billNo ?? t('checkBills')}
        navigationRightItem={bill?.changedBy ? t('changeRecord') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('SaleBillModifyRecordScreen', { id: billId, model: 'check_bill' })
        }
      />
      <DuoContentSafeAreaView>
        <FlatList
          data={bill?.billDetails ?? []}
          keyExtractor={({ tenantSpuId, colorId, sizeId }) => [tenantSpuId, colorId, sizeId].join()}
          initialNumToRender={12}
          ListHeaderComponent={bill ? <Head bill={bill} /> : null}
          ListEmptyComponent={unread}
          renderItem={({ item }) => <Line line={item} />}
        />
        {canChange ? (
          <View style={[styles.bar, { paddingBottom: bottom }]}>
            <BarButton title="delete" icon={IconConfigs.billInvalidRed} onPress={remove} />
            <BarButton title="edit" icon={IconConfigs.billEditRed} onPress={edit} />
          </View>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function Head({ bill }: { bill: LoadedCheck }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { totalNum, createdDate, rem, vxCaption } = bill;
  return (
    <View style={styles.head}>
      <Text style={styles.name}>{`${t('checkNumTitle')} ${totalNum}`}</Text>
      <Text style={styles.note}>
        {[vxCaption?.deliver, DateUtl.dateTimeText(createdDate)].filter(Boolean).join(' · ')}
      </Text>
      {rem ? <Text style={styles.note}>{rem}</Text> : null}
    </View>
  );
}

function overtakenText({ by, planNo }: NonNullable<CheckedLine['overtaken']>) {
  const reason = planNo ? t('countedAgainSince', { planNo }) : t('stockCorrectedSince');
  return reason + (by && bracketed(by));
}

function Line({ line }: { line: CheckedLine }) {
  const { docId, dresName, dresCode, commitNum, stockNum, diffNum, rem, overtaken, vxCaption } =
    line;
  const isHidden = hidesStock();
  return (
    <CheckGoodsCell
      docId={docId}
      name={dresName}
      details={[dresCode, vxCaption?.colorId, vxCaption?.sizeId]}
      rem={rem}
      note={overtaken && overtakenText(overtaken)}
      figures={{
        stock: stockText(stockNum, isHidden),
        counted: commitNum,
        difference: stockText(diffNum, isHidden),
      }}
    />
  );
}

interface BarButtonProps {
  title: TextKey;
  icon: IconFontProps;
  onPress: () => void;
}

function BarButton({ title, icon, onPress }: BarButtonProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.action} accessibilityRole="button" onPress={onPress}>
      <IconFont color={colors.qk_secondaryInfoColor} {...icon} size={20} />
      <Text style={styles.actionText}>{t(title)}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      gap: 6,
      marginBottom: 10,
      padding: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: text.heading,
    note: text.note,
    bar: {
      minHeight: 50,
      flexDirection: 'row',
      justifyContent: 'flex-end',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    action: { width: 78, height: 54, alignItems: 'center', justifyContent: 'center', gap: 4 },
    actionText: text.caption,
  });
}
