import { useIsFocused } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useContext, useMemo, useRef, useState } from 'react';
import { sessionName } from '../../core/loading/captureSession';
import { Page } from '../../duo/Page';
import { useHomeNotices } from '../../home/notices/useHomeNotices';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GetGoodsHome } from '../home/GetGoodsHome';
import { TopGlow } from '../home/TopGlow';
import { FreeHomeBar } from './FreeHomeBar';
import { FreeHomeContext } from './FreeHomeContext';
import { LegacyFreeHomeContent } from './LegacyFreeHomeContent';
import { PlatformGate } from './PlatformGate';

/** The home of who only buys from wholesalers. Another login or shop begins with nothing of the former. */
export const FreeHomeScreen = observer(function FreeHomeScreen({ navigation }: ScreenProps) {
  useHomeNotices(navigation);
  const session = sessionName();
  return <FreeHomeProvider key={session} navigation={navigation} />;
});

type Props = Pick<ScreenProps, 'navigation'>;

function FreeHomeProvider({ navigation }: Props) {
  const [showPrimary, setShowPrimary] = useState(true);
  const home = useMemo(
    () => ({
      showPrimary,
      onBackToPrimary: () => setShowPrimary(true),
      primaryHome: (
        <Page>
          <TopGlow />
          <FreeHomeBar onAvatar={() => setShowPrimary(false)} />
          <GetGoodsHome navigation={navigation} />
        </Page>
      ),
    }),
    [showPrimary, navigation],
  );
  return (
    <FreeHomeContext value={home}>
      <FreeHomeContent navigation={navigation} />
    </FreeHomeContext>
  );
}

/** A change of the context shows only where somebody sees it. */
function FreeHomeContent({ navigation }: Props) {
  const context = useContext(FreeHomeContext);
  const isFocused = useIsFocused();
  const kept = useRef(context);
  const lastTab = useRef('index');
  if (isFocused) kept.current = context;
  if (!kept.current) return null;
  const { showPrimary, primaryHome, onBackToPrimary } = kept.current;
  if (showPrimary) return primaryHome;
  return (
    <PlatformGate onBack={onBackToPrimary}>
      <LegacyFreeHomeContent
        navigation={navigation}
        initialTab={lastTab.current}
        onTabFocused={(tab) => {
          lastTab.current = tab;
        }}
        onBackToPrimary={onBackToPrimary}
      />
    </PlatformGate>
  );
}
