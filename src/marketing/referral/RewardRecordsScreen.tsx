import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { StatusTag } from '../../components/list/StatusTag';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { CustomerBillType } from '../../customer/customerTypes';
import { jumpToSaleBillDetail } from '../../customer/jumpHelper';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { giftTexts } from './giftTexts';
import { LabelledValues } from './LabelledValues';
import { REWARD_STATES, RewardRecordsStore } from './RewardRecordsStore';
import { rewardTexts } from './RewardSettingsStore';
import { REWARD_TYPE, type RewardRecord } from './referralApi';
import { SortBar } from './SortBar';

interface Params {
  /** The records of one referrer only. */
  referrerId?: number;
  name?: string;
}

/** Every reward that was or will be given. */
export const RewardRecordsScreen = observer(function RewardRecordsScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { referrerId, name } = route.params ?? {};
  const [store] = useState(() => new RewardRecordsStore(referrerId));
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={name ?? t('rewardRecords')} />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="RewardRecordsScreen"
          hint={t('searchByOrderReferrerReferred')}
          showScan={false}
        />
        <SortBar
          sortOptions={store.sortDataSource}
          sort={store.sort}
          onSortChange={(sort) => {
            store.setSort(sort);
            store.reload().catch(showError);
          }}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => <RewardRow reward={item} />}
          ItemSeparatorComponent={undefined}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function RewardRow({ reward }: { reward: RewardRecord }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { key, billId, billNo, flag, referrerName, custName, issueDate } = reward;
  const state = REWARD_STATES.find((own) => own.flag === flag) ?? REWARD_STATES[0];
  // A cancelled one has no day to come.
  const dates: [string, string][] =
    flag < 0 ? [] : [[t(flag ? 'rewardDate' : 'plannedRewardDate'), issueDate]];
  const bizType = key === REWARD_TYPE.recharge ? CustomerBillType.recharge : CustomerBillType.sale1;
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.title}>{t(rewardTexts[key].title)}</Text>
        {billId ? (
          <Touchable
            hitSlop={10}
            accessibilityRole="link"
            onPress={() => jumpToSaleBillDetail({ billId, bizType })}
          >
            <Text style={styles.bill}>{billNo}</Text>
          </Touchable>
        ) : null}
        <View style={styles.state}>
          <StatusTag text={t(state.title)} status={state.status} />
        </View>
      </View>
      <LabelledValues
        values={[[t('referrer'), referrerName], [t('referredCustomer'), custName], ...dates]}
      />
      <LabelledValues isHighlighted values={[[t('rewardContent'), giftTexts(reward)]]} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      padding: 14,
      gap: 8,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    // In languages with long words the number goes below: its last digits are the ones that matter.
    head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
    title: text.heading,
    bill: { ...text.note, textDecorationLine: 'underline' },
    state: { marginLeft: 'auto' },
  });
}
