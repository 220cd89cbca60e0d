import { defineRoutes } from '../navigation/routeRegistry';
import { AuthLoadingScreen } from './AuthLoadingScreen';
import { LaunchScreen } from './launch/LaunchScreen';
import { PasswordLoginScreen } from './PasswordLoginScreen';
import { VerifyCodeLoginScreen } from './VerifyCodeLoginScreen';

export default defineRoutes({
  LaunchScreen: { place: 'start', screen: LaunchScreen },
  IndustryScreen: { place: 'start' },
  ServiceAgreementScreen: {
    place: 'start',
    load: () => import('./agreement/ServiceAgreementScreen'),
  },
  InitWebScreen: { place: 'start', load: () => import('./agreement/InitWebScreen') },

  AuthLoadingScreen: { place: 'login', screen: AuthLoadingScreen },
  CodeStack: { place: 'login', screen: VerifyCodeLoginScreen },
  PwdStack: { place: 'login', screen: PasswordLoginScreen },
  EnterVerifyCodeScreen: { place: 'login', load: () => import('./EnterVerifyCodeScreen') },
});
