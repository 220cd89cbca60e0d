import { useEffect, useState } from 'react';
import { EmptyView } from '../components/list/EmptyView';
import { WaitingSign } from '../components/list/WaitingSign';
import { i18n, t } from '../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';
import { netStatus } from '../platform/netStatus';
import { lookForNewerPage, renewNow } from './renewPage';
import type { Screen, ScreenProps } from './ScreenProps';

interface LazyScreen {
  load: () => Promise<Screen>;
  isModal?: boolean;
  loaded?: Screen;
}

/** A screen whose code is fetched when it is first opened; from then on it opens at once. */
export function WaitingComponent(load: () => Promise<Screen>, isModal?: boolean): Screen {
  const lazyScreen: LazyScreen = { load, isModal };
  return (props: ScreenProps) => <Waiting lazyScreen={lazyScreen} screenProps={props} />;
}

/** The page's own title comes with its code. */
function titleOf(name = '') {
  const title = i18n.t(name);
  return title === name ? '' : title;
}

interface WaitingProps {
  lazyScreen: LazyScreen;
  screenProps: ScreenProps;
}

function Waiting({ lazyScreen, screenProps }: WaitingProps) {
  const [state, setState] = useState<'loading' | 'loaded' | 'failed' | 'old'>('loading');

  useEffect(() => {
    if (state !== 'loading' || lazyScreen.loaded) return;
    let isMounted = true;
    lazyScreen.load().then(
      (screen) => {
        lazyScreen.loaded = screen;
        if (isMounted) setState('loaded');
      },
      (error) => {
        console.warn('A screen can’t be loaded', error);
        lookForNewerPage({ hasBanner: false }).then(
          (isOld) => isMounted && setState(isOld ? 'old' : 'failed'),
        );
      },
    );
    return () => {
      isMounted = false;
    };
  }, [lazyScreen, state]);

  useEffect(() => {
    if (state !== 'failed') return;
    return netStatus.onReturn(() => setState('loading'));
  }, [state]);

  const Loaded = lazyScreen.loaded;
  if (Loaded) return <Loaded {...screenProps} />;
  if (lazyScreen.isModal && state === 'loading') return null;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigation={screenProps.navigation}
        navigationTitleItem={titleOf(screenProps.route?.name)}
      />
      {state === 'failed' || state === 'old' ? (
        <EmptyView
          desc={t(state === 'old' ? 'pageIsOld' : 'notConnected')}
          containReload
          onReloadHandler={state === 'old' ? renewNow : () => setState('loading')}
        />
      ) : (
        <WaitingSign />
      )}
    </Page>
  );
}
