/*
 * Shows the rules for earning points and those for paying with them as two tabs, or the earning
 * rules alone if points are switched off. Both pages work on one ScoreStore, so a save on either
 * is seen by both and holds the user on the screen until it ends.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ScoreDeductionScreen } from './ScoreDeductionScreen';
import { ScoreScreen } from './ScoreScreen';
import { ScoreStore } from './ScoreStore';

/** How customers earn points, and how points pay. */
export const ScoreIndexScreen = observer(function ScoreIndexScreen({ navigation }: ScreenProps) {
  // The function form creates the store once; a plain call would build a new one on every render.
  const [store] = useState(() => new ScoreStore());
  const [page, setPage] = useState(0);
  const { useScore } = stores.commonStore;
  // Without points there is nothing to pay with.
  const shown = useScore ? page : 0;

  useEffect(() => {
    const stop = navigation.addListener('beforeRemove', (event) => {
      // The flag is read when the user tries to leave, so the listener needn't be renewed when it
      // changes.
      if (store.savingScoreSettings) event.preventDefault();
    });
    return () => {
      stop();
      // Reads still under way when the screen goes are declared outdated.
      store.invalidateScoreSettingsReads();
    };
  }, [navigation, store]);

  // Earning must stay first, because index 0 selects ScoreScreen below.
  const tabs = [
    { key: 'earn', item: { title: t('scoreEarning') } },
    ...(useScore ? [{ key: 'pay', item: { title: t('scoreDeduction') } }] : []),
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('pointsRules')} enableBackToHome="ask" />
      <DuoContentSafeAreaView>
        {tabs.length > 1 ? (
          <TabsView items={tabs} activeItemIndex={shown} onTabItemClick={setPage} />
        ) : null}
        {shown === 0 ? (
          <ScoreScreen store={store} navigation={navigation} />
        ) : (
          <ScoreDeductionScreen store={store} navigation={navigation} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
