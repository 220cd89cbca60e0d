import { StackActions } from '@react-navigation/native';
import type { ScreenProps } from '../../navigation/ScreenProps';

const FLOW = [
  'HasBusinessLicenseScreen',
  'OnlinePayApplyScreen',
  'HasThreeBusinessLicenseScreen',
  'OnlinePayCredentialUploadScreen',
];

/** Closes all pages of the application, back to where it was begun. */
export function leaveApplication(navigation: ScreenProps['navigation']) {
  const { routes, index } = navigation.getState();
  const beneath = routes.slice(0, index + 1).findLastIndex(({ name }) => !FLOW.includes(name));
  const count = index - Math.max(beneath, 0);
  if (count > 0) navigation.dispatch(StackActions.pop(count));
}
