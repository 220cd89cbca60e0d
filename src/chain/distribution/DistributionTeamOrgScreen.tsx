import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerTreeListView } from './CustomerTreeListView';
import { DistributionTeamOrgStore } from './DistributionTeamOrgStore';

/** The distributors who get their goods from the shop, and those below them. */
export const DistributionTeamOrgScreen = observer(function DistributionTeamOrgScreen({
  route,
}: ScreenProps<{ distId: number } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new DistributionTeamOrgStore(String(route.params?.distId ?? '')));
  const { emptiness } = useReading(() => store.fetchTreeListData());
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('myTeam')}
        backgroundColor={colors.chromeColor}
        themeStyle="light-content"
        statusBarStyle="default"
      />
      <DuoContentSafeAreaView style={styles.page}>
        {store.dataSource.length ? (
          <ScrollView>
            {store.dataSource.map((member) => (
              <CustomerTreeListView key={member.id} sourceData={member} />
            ))}
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </View>
  );
});

const getStyles = ({ colors }: Theme) =>
  StyleSheet.create({ page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor } });
