import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { OpenFilterButton } from '../../components/filter/OpenFilterButton';
import { PeriodMenu } from '../../components/filter/PeriodMenu';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { useNewDay } from '../../components/filter/useNewDay';
import { FormFooter } from '../../components/form/FormFooter';
import { DayHeader } from '../../components/list/DayHeader';
import { PagedList } from '../../components/list/PagedList';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ScoreMove } from '../CustomerApiSvc';
import { CustomerScoreStore, scoreTitle } from './CustomerScoreStore';

/** Where a customer's points came from and went, and their correction. */
export const CustomerScoreScreen = observer(function CustomerScoreScreen({
  navigation,
  route,
}: ScreenProps<{ custId: number; disabledEdit?: boolean }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CustomerScoreStore(Number(route.params.custId)));
  const filter = useRef<SlideFilterComponent>(null);
  const { start, end } = store.period;
  const mayAdjust =
    !route.params.disabledEdit && stores.commonStore.hasPermission(Features.customer.adjustScore);

  useNewDay({ start: start ?? '', end: end ?? '' }, (first, last) => {
    store.updateFilterParams({ ...store.filterParams, date: { start: first, end: last } });
    store.reload().catch(showError);
  });
  useEffect(() => {
    store.meetCustomer().catch(showError);
  }, [store]);

  async function save(text: string, current: number) {
    await withLoading(() => store.adjustScore(text, current));
    Toast.success(t('saveSuccess'));
    track('UA_CUSTOMER', { step: '积分调整' });
  }

  async function adjust() {
    try {
      const current = await withLoading(() => store.loadScore());
      PromptInputDialog.show({
        title: t('scoreImprove'),
        subTitle: t('currentPoints', { score: figureText(current) }),
        hint: t('pointsAfterwards'),
        keyboardType: 'numeric',
        noDismissWhenCheckFail: true,
        onConfirm: (text) => save(text, current),
      });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('pointsHistory')} />
      <DuoContentSafeAreaView>
        <View style={styles.period}>
          <PeriodMenu
            days={{ start, end }}
            onChoose={(days) => {
              store.chooseDays(days);
              store.reload().catch(showError);
            }}
            onOther={() => filter.current?.show()}
          />
          <OpenFilterButton isFiltered={store.isFiltered} onPress={() => filter.current?.show()} />
        </View>
        <PagedList
          store={store}
          sections={store.sections}
          renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
          renderItem={({ item }) => <ScoreRow move={item} />}
        />
        {mayAdjust ? <FormFooter text={t('scoreImprove')} onClick={adjust} /> : null}
        <SlideFilterComponent
          ref={filter}
          store={store.panel}
          navigation={navigation}
          dataSource={store.filterDataSource}
          onValueChanged={(values) => {
            store.updateFilterParams(values);
            store.reload().catch(showError);
          }}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const ScoreRow = observer(function ScoreRow({ move }: { move: ScoreMove }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { score, balScore, vxCaption } = move;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.name}>{scoreTitle(move)}</Text>
        <Text style={styles.note}>{vxCaption?.shopId}</Text>
      </View>
      <View style={styles.figures}>
        <Text style={[styles.change, score < 0 && styles.loss]}>
          {`${score >= 0 ? '+' : ''}${figureText(score)}`}
        </Text>
        <Text style={styles.note}>{t('pointsLeft', { score: figureText(balScore) })}</Text>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    period: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingLeft: 8,
    },
    row: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flexShrink: 1, gap: 6 },
    figures: { alignItems: 'flex-end', gap: 6 },
    name: text.value,
    note: text.note,
    change: text.amount,
    loss: { color: colors.qk_redColor },
  });
}
