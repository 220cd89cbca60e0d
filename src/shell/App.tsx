import './RootStore';
import './registerRoutes';
import { reloadAppAsync } from 'expo';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { FlashNoticeHost } from '../components/popup/FlashNotice';
import { ThemeProvider } from '../components/theme/ThemeKit';
import { loadAgain } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import { SupplierPlatformContext } from '../getGoods/SupplierPlatformContext';
import { MessageObsSvc } from '../message/MessageObsSvc';
import { pushMessageCenter } from '../message/pushMessageCenter';
import { BetweenSides } from '../navigation/BetweenSides';
import { ErrorBoundary } from '../navigation/ErrorBoundary';
import { ErrorPage } from '../navigation/ErrorPage';
import { Navigator } from '../navigation/Navigator';
import { GestureRoot } from '../platform/gestureRoot';
import { netStatus } from '../platform/netStatus';
import { OverlayHost } from '../platform/overlay';
import { push } from '../platform/push';
import { handleNotificationClick } from './handleNotificationClick';
import { watchLinks, watchQuickActions, watchWidgets } from './watchQuickActions';
import { watchStickers, watchTagActions } from './watchStickers';

/** Pages about the suppliers open by their routes, so that it stands above all of these. */
const getGoods = { store: stores.supplierPlatform };

const renderError = (error: Error) => <ErrorPage error={error} onReload={() => reloadAppAsync()} />;

/** Everything on the screen, inside the providers that all of it needs. */
export function App() {
  useEffect(() => {
    kzconsole.log('App加载完成');
    return push.onClick(handleNotificationClick);
  }, []);
  useEffect(watchQuickActions, []);
  useEffect(watchLinks, []);
  useEffect(watchWidgets, []);
  useEffect(watchStickers, []);
  useEffect(watchTagActions, []);
  useEffect(() => netStatus.onReturn(loadAgain), []);
  useEffect(() => {
    const handles = MessageObsSvc.addNoUIObs();
    return () => handles.forEach(pushMessageCenter.removeObserver);
  }, []);

  return (
    <GestureRoot style={styles.fill}>
      <KeyboardProvider statusBarTranslucent>
        <ThemeProvider>
          <SafeAreaProvider>
            <ErrorBoundary renderError={renderError}>
              <SupplierPlatformContext value={getGoods}>
                <BetweenSides>
                  <Navigator />
                </BetweenSides>
              </SupplierPlatformContext>
              <OverlayHost />
              <FlashNoticeHost />
            </ErrorBoundary>
          </SafeAreaProvider>
        </ThemeProvider>
      </KeyboardProvider>
    </GestureRoot>
  );
}

const styles = StyleSheet.create({
  // A quick second press marks no texts in a browser. Those to be copied are "selectable".
  fill: { flex: 1, userSelect: 'none' },
});
