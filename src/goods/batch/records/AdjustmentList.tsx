import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../../components/filter/FilterBar';
import { UseGuideView } from '../../../components/guide/UseGuideView';
import { DayHeader } from '../../../components/list/DayHeader';
import { PagedList } from '../../../components/list/PagedList';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { AppAlert } from '../../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { asyncTaskNotifier } from '../../../message/asyncTaskNotifier';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BATCH_JOBS } from '../batchOptions';
import {
  type Adjustment,
  type AdjustmentKind,
  GoodsAdjustmentStore,
  getPropName,
  outcomeOf,
} from './GoodsAdjustmentStore';

interface Props {
  kind: AdjustmentKind;
  title: string;
  spuIds?: string;
  onOpen: (adjustment: Adjustment) => void;
  navigation: ScreenProps['navigation'];
}

/** The changes of one kind under their days; those of properties and prices can be taken back. */
export const AdjustmentList = observer(function AdjustmentList(props: Props) {
  const { kind, title, spuIds, onOpen, navigation } = props;
  const [store] = useState(() => new GoodsAdjustmentStore(kind, spuIds));
  const canRevoke = kind === 'props' || kind === 'price';
  useEffect(() => {
    if (kind === 'props') loadInBackground(() => store.loadFilters());
    // What is undone from here is a record of its own.
    const follow = () => store.reload().catch(() => undefined);
    const stops = BATCH_JOBS.map((job) => asyncTaskNotifier.on(job, follow));
    return () => {
      for (const stop of stops) stop();
    };
  }, [store, kind]);

  async function revoke(adjustment: Adjustment) {
    const message = t('propsWillBackAdjust');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      const stayed = await withLoading(() => store.revoke(adjustment));
      if (stayed) AppAlert.alert('', t('partlyTakenBack', { count: stayed }));
      else Toast.success(t('cancelSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        {store.filterBarDataSource.length ? (
          <FilterBar
            items={store.filterBarDataSource}
            navigation={navigation}
            onUpdateFilterParam={(item) => {
              store.filterChanged(item);
              store.reload().catch(showError);
            }}
          />
        ) : null}
        {canRevoke ? (
          <UseGuideView
            title={t('swipeLeftToTakeBack')}
            storageKey="goodsAdjustments"
            rowCount={store.dataSource.length}
          />
        ) : null}
        <PagedList
          store={store}
          sections={store.sections}
          renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
          renderItem={({ item }) => (
            <SwipeRow
              rightActions={
                canRevoke
                  ? [
                      {
                        text: t('cancellation'),
                        onPress: () => revoke(item),
                      },
                    ]
                  : []
              }
            >
              <RecordCell adjustment={item} onOpen={() => onOpen(item)} />
            </SwipeRow>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const STATES: Record<string, string> = { '1': 'startUse', '0': 'noUse', '-1': 'delete' };

function nameOf(adjustment: Adjustment) {
  const { propName, val } = adjustment;
  if (propName !== 'flag') return getPropName(adjustment);
  return t(STATES[String(val)] as 'startUse');
}

function RecordCell({ adjustment, onOpen }: { adjustment: Adjustment; onOpen: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { createdDate, vxCaption } = adjustment;
  const outcome = outcomeOf(adjustment);
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onOpen}>
      <View style={styles.texts}>
        <View style={styles.names}>
          <Text style={styles.name}>{nameOf(adjustment)}</Text>
          {outcome?.failedNum ? (
            <Text style={styles.badge}>{t('partlyDone', { count: outcome.failedNum })}</Text>
          ) : null}
        </View>
        <Text style={styles.note}>
          {captioned(t('operatorTitle'), vxCaption?.updatedBy ?? vxCaption?.createdBy ?? '')}
        </Text>
      </View>
      <View style={styles.figures}>
        {outcome ? (
          <Text style={styles.name}>{t('goodsCount', { count: outcome.total })}</Text>
        ) : null}
        <Text style={styles.note}>{DateUtl.ruleTimeStr(createdDate)}</Text>
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    names: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    figures: { alignItems: 'flex-end', gap: 6 },
    name: text.value,
    badge: {
      ...text.caption,
      paddingHorizontal: 6,
      borderRadius: 4,
      borderWidth: 1,
      borderColor: colors.qk_blueColor,
      color: colors.qk_blueColor,
    },
    note: text.note,
  });
}
