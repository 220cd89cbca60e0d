import { openMarketPage, TEXT_MESSAGES } from '../../marketing/openMarketPage';
import { navigationRef } from '../../navigation/navigationRef';
import type { SmsTemplate } from '../CustomerApiSvc';

/** The pages on which a shop settles its text messages, and with which word each says that it has. */
const PAGES = {
  birthday: { path: '/sms/#/send/sendBirthday', word: 'saveBirthdayConfig' },
  template: { path: '/sms/#/template/index', word: 'smsModel', catId: 110 },
  recharge: { path: '/sms/#/recharge/rechargeIndex', word: 'smsRecharge' },
  sign: { path: '/sms/#/base/index', word: 'saveSmsConfig' },
};

/** Opens one of them, which closes once something is settled there. */
export function openSmsPage(page: keyof typeof PAGES, onSettled: (template?: SmsTemplate) => void) {
  const { word, ...address } = PAGES[page];
  return openMarketPage({ ...address, appCode: TEXT_MESSAGES }, (url) =>
    navigationRef.navigate('WebScreen', {
      url,
      messageHandler({ eventType, data }: { eventType: string; data?: SmsTemplate }) {
        if (eventType !== word) return;
        if (navigationRef.getCurrentRouteName() === 'WebScreen') navigationRef.goBack();
        onSettled(data);
      },
    }),
  );
}
