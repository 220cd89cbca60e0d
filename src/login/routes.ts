import { defineRoutes } from '../navigation/defineRoutes';
import { AuthLoadingScreen } from './AuthLoadingScreen';
import { BiometricLoginScreen } from './biometric/BiometricLoginScreen';
import { LaunchScreen } from './launch/LaunchScreen';
import { PasswordLoginScreen } from './PasswordLoginScreen';
import { VerifyCodeLoginScreen } from './VerifyCodeLoginScreen';

export default defineRoutes({
  LaunchScreen: { place: 'start', screen: LaunchScreen },
  IndustryScreen: { place: 'start', load: () => import('./industry/IndustryScreen') },
  IndustrySeletionScreen: {
    place: 'start',
    load: async () => ({
      default: (await import('./industry/IndustrySelectionScreen')).IndustrySelectionScreen,
    }),
  },
  IndustrySeletionCheckScreen: {
    place: 'start',
    load: async () => ({
      default: (await import('./industry/IndustrySelectionCheckScreen'))
        .IndustrySelectionCheckScreen,
    }),
  },
  ServiceAgreementScreen: {
    place: 'start',
    load: () => import('./agreement/ServiceAgreementScreen'),
  },
  InitWebScreen: { place: 'start', load: () => import('./agreement/InitWebScreen') },
  LogUploadScreen: { place: 'start', load: () => import('./log/LogUploadScreen') },
  DemonstrationStack: {
    place: 'start',
    isModal: true,
    navigationOptions: { presentation: 'transparentModal', animation: 'fade' },
    load: async () => ({ default: (await import('./demonstration/ShopSelScreen')).ShopSelScreen }),
  },

  AuthLoadingScreen: { place: 'login', screen: AuthLoadingScreen },
  CodeStack: { place: 'login', screen: VerifyCodeLoginScreen },
  PwdStack: { place: 'login', screen: PasswordLoginScreen },
  FaceIdStack: { place: 'login', screen: BiometricLoginScreen },
  EnterVerifyCodeScreen: { place: 'login', load: () => import('./EnterVerifyCodeScreen') },

  ShortcutScreen: { load: () => import('./demonstration/ShortcutScreen') },
});
