import { navigationRef } from '../navigation/navigationRef';
import { TEXT_MESSAGES as appCode, openMarketPage } from './openMarketPage';

/** The page on which the shop writes text messages to its customers. */
export const openSmsMarketing = (navigation: Pick<typeof navigationRef, 'navigate'>) =>
  openMarketPage({ path: '/sms/#/send/sendSMS', appCode }, (url) =>
    navigation.navigate('WebScreen', { url }),
  );

/** The same application from its first page, in place of another web page that is in front. */
export const openSmsMarketingPortal = () =>
  openMarketPage({ path: '/portal/#/jump', appCode }, (url) => {
    if (navigationRef.getCurrentRouteName() === 'WebScreen') navigationRef.pop();
    navigationRef.push('WebScreen', { url });
  });

/** Where the shop has its customers greeted on their birthdays. */
export const openBirthdayGreetings = () =>
  openMarketPage({ path: '/sms/#/send/sendBirthday', appCode }, (url) =>
    navigationRef.navigate('WebScreen', { url }),
  );
