/*
 * Starts the application: sets up errors, settings, scrolling and widgets, then registers the root
 * component or loads the gallery instead. The import of prepare stands first because modules are
 * evaluated in the order of their imports.
 */
import './prepare';
import '../core/events/EventBus';
import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { LocalSettings } from '../core/parameters/LocalSettings';
import { setupScrollViewScrollToTopHook } from '../core/setupScrollViewScrollToTopHook';
import { installErrorHandler } from '../core/usage/installErrorHandler';
import { applyDeviceLanguage } from '../login/launch/applyDeviceLanguage';
import { homeWidgets } from '../platform/homeWidgets';
import { isSecureAddress } from '../platform/isSecureAddress';
import { App } from './App';
import { InsecureAddress } from './InsecureAddress';
import { linksWidget } from './offeredActions';

// Comes before the other calls, so that it is in place when they run.
installErrorHandler();
LocalSettings.refreshSetting();
setupScrollViewScrollToTopHook();
// The links are built only after the language has been applied.
homeWidgets.beginWith(async () => {
  await applyDeviceLanguage();
  return linksWidget();
});

// The gallery of shared components is built in for development and tests only.
if (process.env.EXPO_PUBLIC_GALLERY === '1' && globalThis.location?.search.includes('phone=')) {
  import('../gallery/playPhone');
}
if (process.env.EXPO_PUBLIC_GALLERY === '1' && globalThis.location?.search.includes('printers')) {
  import('../gallery/playPrinters');
  import('../gallery/playWifi');
}
// Only this branch replaces the application; the two above run beside it.
if (process.env.EXPO_PUBLIC_GALLERY === '1' && globalThis.location?.search.includes('gallery')) {
  import('../gallery/devEntry');
} else {
  const Root = isSecureAddress ? App : InsecureAddress;
  // Expo's call below registers the same root as "main", so it can be started under either name.
  AppRegistry.registerComponent('Quillo', () => Root);
  registerRootComponent(Root);
}
