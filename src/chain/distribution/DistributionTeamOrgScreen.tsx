import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerTreeListView } from './CustomerTreeListView';
import { DistributionTeamOrgStore } from './DistributionTeamOrgStore';

/** The distributors who get their goods from the shop, and those below them. */
export const DistributionTeamOrgScreen = observer(function DistributionTeamOrgScreen({
  route,
}: ScreenProps<{ distId: number } | undefined>) {
  const { colors } = useTheme();
  const [store] = useState(() => new DistributionTeamOrgStore(String(route.params?.distId ?? '')));
  const { emptiness } = useReading(() => store.fetchTreeListData());
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('myTeam')}
        backgroundColor={colors.chromeColor}
        themeStyle="light-content"
        statusBarStyle="default"
      />
      <DuoContentSafeAreaView>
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
    </Page>
  );
});
