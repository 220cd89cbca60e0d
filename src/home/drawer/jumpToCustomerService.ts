import { AppAlert } from '../../components/popup/AppAlert';
import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { LoginRecord } from '../../net/LoginRecord';
import { operation } from '../../net/operation';

const channel = operation<{ type?: string; data?: { url?: string } } | null>(
  'vx-config-cs-getChannel',
);

/** Going back from the first page of the chat leaves it. */
const LEAVE_AT_START = `(function () {
  var back = history.back, go = history.go;
  function leave() { window.ReactNativeWebView.postMessage(JSON.stringify({ type: 'goBack' })); }
  history.back = function () { history.length <= 1 ? leave() : back.call(history); };
  history.go = function (step) {
    history.length <= 1 && (step === undefined || step === -1) ? leave() : go.call(history, step);
  };
})(); true;`;

/** What the service sees of the visitor. It goes out with his own tap only, and into no log. */
export function getCustomerServiceFields(user: Partial<LoginRecord>): Record<string, unknown> {
  const { uniCode, unitName, shopName, userName, roleNames } = user as Record<string, string>;
  return {
    客户名称: [uniCode, unitName, shopName, userName].join('-'),
    企业编号: uniCode,
    账套: unitName,
    门店: shopName,
    登录账号: userName,
    产品名称: 'Quillo',
    岗位: roleNames,
    autoUpdate: 1,
  };
}

const query = (pairs: [string, unknown][]) =>
  pairs
    .map((pair) => pair.map((part) => encodeURIComponent(String(part ?? ''))).join('='))
    .join('&');

export function getVornexCustomerServiceUrl(baseUrl: string, user: Partial<LoginRecord>) {
  const visitor = `${user.uniCode}+${user.userName}`;
  return `${baseUrl}?${query([['sn', visitor], ...Object.entries(getCustomerServiceFields(user))])}`;
}

/** The outside contact centre, where the build names one. */
export function getTianrunCustomerServiceUrl(user: Partial<LoginRecord>) {
  const { contactCentre } = AppConfig;
  if (!contactCentre.url) return '';
  return `${contactCentre.url}?${query([
    ['accessId', contactCentre.accessId],
    ['language', 'zh_CN'],
    ['visitorId', `${user.uniCode}-${user.userId}`],
    ['customerFields', JSON.stringify(getCustomerServiceFields(user))],
  ])}`;
}

/** Opens the chat with the maker's service, or says that there is none. */
export async function jumpToCustomerService(navigation: {
  navigate(name: string, params?: object): void;
}) {
  const { isCurrent } = ownedNavigation(navigation as ScreenProps['navigation']);
  const user = stores.userStore.user ?? {};
  const { sessionId } = stores.userStore;
  const found = await channel({ sessionId }).catch((error: Error) => {
    kzlog(`获取客服渠道失败，回退天润客服: ${error.message}`);
  });
  const { type, data } = found?.data ?? {};
  const isOwn = type === 'vornex' && Boolean(data?.url);
  const url = isOwn
    ? getVornexCustomerServiceUrl(String(data?.url), user)
    : getTianrunCustomerServiceUrl(user);
  if (!isCurrent()) return;
  if (!url) return AppAlert.alert(t('serviceNotAvailable'));
  track('UA_CUSTOMER_SERVICE');
  navigation.navigate('WebScreen', {
    url,
    hideNav: isOwn,
    extraInjectedJavaScript: isOwn ? LEAVE_AT_START : '',
  });
}
