import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { PagedList } from '../../components/list/PagedList';
import { StatusTag } from '../../components/list/StatusTag';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AutoIssueBirthPointsStore, type AutoRuleCard } from './AutoIssueBirthPointsStore';
import { AUTO_RULES } from './autoRuleTexts';
import { getMultiPointsStatusProps } from './getMultiPointsStatusProps';

/** The multiples that members get by themselves. */
export const AutoIssueBirthPointsScreen = observer(function AutoIssueBirthPointsScreen({
  navigation,
}: Pick<ScreenProps, 'navigation'>) {
  const [store] = useState(() => new AutoIssueBirthPointsStore());
  useEffect(() => {
    const renew = () => store.reload().catch(showError);
    return EventBus.on(EventTypes.SYNC_AUTO_MULTI_POINTS, renew);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('autoMultiplePoints')} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          ItemSeparatorComponent={null}
          footerNoMoreDataText=""
          renderItem={({ item }) => (
            <RuleCard
              card={item}
              onPress={() => navigation.navigate(AUTO_RULES[item.kind].editor)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function RuleCard({ card, onPress }: { card: AutoRuleCard; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { kind, rule } = card;
  const { title, note, icon, gradient, days } = AUTO_RULES[kind];
  return (
    <DebouncedTouchable style={styles.card} accessibilityRole="button" onPress={onPress}>
      <View style={styles.head}>
        <FuncIcon name={icon} backgroundColor={gradient} />
        <View style={styles.texts}>
          <View style={styles.titles}>
            <Text style={styles.title}>{t(title)}</Text>
            <StatusTag {...getMultiPointsStatusProps(rule?.flag)} />
          </View>
          <Text style={styles.note}>{t(note)}</Text>
        </View>
      </View>
      {rule ? (
        <View style={styles.facts}>
          <Text style={styles.fact}>{t('timesPoints', { times: rule.scoreTimes })}</Text>
          <Text style={styles.fact}>{days(rule) ?? '-'}</Text>
        </View>
      ) : null}
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginTop: 12,
      marginHorizontal: 12,
      padding: 14,
      gap: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { minHeight: 52, flexDirection: 'row', alignItems: 'center', gap: 12 },
    texts: { flex: 1, gap: 4 },
    titles: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { ...text.heading, flexShrink: 1 },
    note: text.note,
    facts: {
      flexDirection: 'row',
      gap: 8,
      paddingVertical: 10,
      borderRadius: 6,
      backgroundColor: colors.qk_primaryFillColor,
    },
    fact: { ...text.body, flex: 1, textAlign: 'center', paddingHorizontal: 4 },
  });
}
