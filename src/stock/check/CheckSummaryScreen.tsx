import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hidesStock } from '../../bill/hidesStock';
import { Chip } from '../../components/filter/Chip';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seesCosts } from '../../core/rights/seesCosts';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { keepTable } from '../../platform/keepTable';
import { stockText } from './CheckBillEditorStore';
import { signed } from './CheckFigures';
import { CheckGoodsCell } from './CheckGoodsCell';
import {
  type CheckedSku,
  type CheckedStyle,
  CheckPlanPLStore,
  type LoadType,
} from './CheckPlanPLStore';
import { CheckSkuRow, SkuHeadRow } from './CheckSkuRow';
import { useCheckUpdates } from './useCheckUpdates';

interface Props {
  store: CheckPlanPLStore;
}

const VIEWS: [LoadType, TextKey][] = [
  ['all', 'all'],
  ['unCheck', 'notCounted'],
];

/** What a plan comes to: what is missing, what is too much, and what nobody has counted. */
export const CheckSummaryScreen = observer(function CheckSummaryScreen({
  route,
}: ScreenProps<{ planId: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CheckPlanPLStore(route.params.planId));
  useCheckUpdates(() => store.reload());

  const exportList = () =>
    withLoading(async () => keepTable(await store.exportList(), t('sumByCheckPlan'))).catch(
      showError,
    );

  function show(loadType: LoadType) {
    store.setLoadType(loadType);
    store.reload().catch(showError);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('sumByCheckPlan')}
        navigationRightItem={t('export')}
        onRightClickHandler={exportList}
      />
      <DuoContentSafeAreaView>
        <ScrollView horizontal style={styles.views} contentContainerStyle={styles.chips}>
          {VIEWS.map(([key, title]) => (
            <View key={key} style={styles.chip}>
              <Chip
                title={t(title)}
                isChosen={(store.loadType === 'unCheck') === (key === 'unCheck')}
                onPress={() => show(key)}
              />
            </View>
          ))}
        </ScrollView>
        {/* A list by itself would take room from the choices above, which can be scrolled too. */}
        <Page>
          <PagedList
            store={store}
            ItemSeparatorComponent={undefined}
            renderItem={({ item }) => <StyleRow store={store} style={item} />}
          />
        </Page>
        <CheckPlanPLFooter store={store} onShow={show} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const figuresOf = ({ stockNum, commitNum, diffNum }: CheckedSku | CheckedStyle) => ({
  stock: stockText(stockNum, hidesStock()),
  counted: commitNum,
  difference: stockText(diffNum, hidesStock()),
});

const StyleRow = observer(function StyleRow({ store, style }: Props & { style: CheckedStyle }) {
  const { tenantSpuId, docId, dresName, dresCode, details } = style;
  const isOpen = store.open.has(tenantSpuId);
  const toggle = () => store.toggle(tenantSpuId);
  const isUncounted = details.every(({ isCounted }) => !isCounted);
  return (
    <>
      <CheckGoodsCell
        docId={docId}
        name={dresName}
        details={[dresCode]}
        figures={{ ...figuresOf(style), ...(isUncounted && { counted: t('notCounted') }) }}
        isOpen={isOpen}
        onPress={toggle}
        onToggle={toggle}
      />
      {isOpen ? <SkuHeadRow /> : null}
      {isOpen
        ? details.map((sku) => (
            <CheckSkuRow
              key={`${sku.colorId}_${sku.sizeId}`}
              color={sku.vxCaption?.colorId}
              size={sku.vxCaption?.sizeId}
              {...figuresOf(sku)}
              counted={sku.isCounted ? sku.commitNum : t('notCounted')}
            />
          ))
        : null}
    </>
  );
});

interface FooterProps extends Props {
  onShow: (loadType: LoadType) => void;
}

/** What is too much and what is missing, with its worth for those who may know. */
const CheckPlanPLFooter = observer(function CheckPlanPLFooter({ store, onShow }: FooterProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const isHidden = hidesStock();
  const colorOf = {
    profitNum: colors.qk_greenTagColor,
    lossNum: colors.qk_redTagColor,
    notCounted: colors.qk_primaryInfoColor,
  };
  const sums = store.differences.map((one) => ({ ...one, color: colorOf[one.title] }));
  return (
    <View style={[styles.bar, { paddingBottom: bottom }]}>
      <View style={styles.sums}>
        {sums.map(({ title, num, money, color }) => (
          <Text key={title} style={styles.sum}>
            {`${t(title)} `}
            <Text style={[styles.value, { color }]}>
              {title === 'notCounted' ? num : signed(stockText(num, isHidden))}
            </Text>
            {money === undefined || !seesCosts() ? '' : `  ${moneyText(money)}`}
          </Text>
        ))}
      </View>
      {isHidden ? null : (
        <View style={styles.switch}>
          <LabelledSwitch
            value={store.loadType === 'diff'}
            onValueChange={(isOn) => onShow(isOn ? 'diff' : 'all')}
          >
            <Text style={styles.switchTitle}>{t('onlyProfitLoss')}</Text>
          </LabelledSwitch>
        </View>
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    views: { flexGrow: 0, backgroundColor: colors.qk_secondaryBackgroundColor },
    chips: { paddingHorizontal: 12, paddingVertical: 10, gap: 4 },
    chip: { width: 100 },
    bar: {
      minHeight: 58,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: 12,
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sums: { flexGrow: 1, gap: 3, paddingVertical: 6 },
    sum: text.note,
    value: { ...text.value, fontWeight: '600' },
    switch: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
    switchTitle: { ...text.body, color: colors.qk_primaryColor },
  });
}
