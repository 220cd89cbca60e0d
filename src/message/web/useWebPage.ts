import { autorun } from 'mobx';
import { useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { backPress } from '../../platform/backPress';
import { device } from '../../platform/device';
import { ShareSvc } from '../../platform/ShareSvc';
import type { WebPageHandle, WebPageProps } from '../../platform/WebPageProps';
import { getCampSessionKey } from '../campBooking';
import { type PageMessage, pageRequests, type RequestingPage } from './pageRequests';
import { getInjectedJavaScript, HISTORY_CHANGED } from './pageScript';

export interface WebPageParams {
  url: string;
  title?: string;
  /** The page takes the whole screen. */
  hideNav?: boolean;
  hideCloseBtn?: boolean;
  /** It is made for phones: held sideways, every device shows it as a card. */
  isPhonePage?: boolean;
  /** Asks what the user misses, for this part of the application. */
  showFeedback?: boolean;
  feedbackModule?: string;
  feedbackPlaceholder?: string;
  /** Runs when the user leaves by "back" or "close". */
  backHandler?: () => void;
  type?: 'mallShop' | (string & {});
  /** An open page with the same key is used again. */
  key?: string;
  messageHandler?: (message: PageMessage) => void;
  /** The page belongs to this user in this shop, and closes with them. */
  campSessionKey?: string;
  extraInjectedJavaScript?: string;
  /** The address comes from outside, such as a scanned code: its page can ask for nothing. */
  isForeign?: boolean;
}

function parse(text: string): PageMessage & { type?: string } {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}

/** What every screen with a web page does: the ways back, and what the page and the device say. */
export function useWebPage({ navigation, route }: ScreenProps<WebPageParams>) {
  const { params } = route;
  const { campSessionKey } = params;
  const webRef = useRef<WebPageHandle>(null);
  const [isStopped, setStopped] = useState(false);
  const [pageTitle, setPageTitle] = useState('');
  const [page] = useState<RequestingPage>(() => ({
    isAlipaying: false,
    reply: (message) => webRef.current?.post(JSON.stringify(message)),
  }));

  function leave() {
    params.backHandler?.();
    navigation.goBack();
  }

  function onBack() {
    if (!navigation.isFocused()) return false;
    if (webRef.current?.canGoBack()) webRef.current.goBack();
    else leave();
    return true;
  }
  const latestBack = useRef(onBack);
  latestBack.current = onBack;

  function onMessage(text: string) {
    if (text === HISTORY_CHANGED) return;
    const message = parse(text);
    params.messageHandler?.(message);
    if (message.type === 'goBack') leave();
    const { eventType = '', data } = message;
    if (Object.hasOwn(pageRequests, eventType))
      pageRequests[eventType](data ?? {}, page, eventType);
  }

  useEffect(() => backPress.subscribe(() => latestBack.current()), []);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', ({ data: { action } }) => {
        const isSwipe = action.type === 'POP' && action.source === route.key;
        if (isSwipe) params.backHandler?.();
      }),
    [navigation, route.key, params],
  );

  useEffect(() => {
    const reply = (data: object) => page.reply({ eventType: 'miniProgramResponse', data });
    const stopListening = ShareSvc.onMiniProgramResponse(reply);
    const subscription = AppState.addEventListener('change', (state) => {
      if (state !== 'active' || !page.isAlipaying) return;
      page.isAlipaying = false;
      reply({ extMsg: 'success' });
    });
    return () => {
      stopListening();
      subscription.remove();
    };
  }, [page]);

  useEffect(() => {
    if (!campSessionKey) return;
    return autorun(() => {
      if (getCampSessionKey() === campSessionKey) return;
      webRef.current?.stop();
      setStopped(true);
      if (navigation.isFocused()) navigation.goBack();
    });
  }, [navigation, campSessionKey]);

  const webPage: WebPageProps = {
    ref: webRef,
    url: isStopped ? '' : params.url,
    script: getInjectedJavaScript(params.extraInjectedJavaScript),
    playsInline: params.type === 'mallShop',
    onMessage: params.isForeign ? undefined : onMessage,
    onTitle: setPageTitle,
    onSteps: (canGoBack) =>
      navigation.setOptions({ gestureEnabled: device.os === 'ios' && !canGoBack }),
    onError: (message) =>
      kzlog(campSessionKey ? '运营实战课加载失败' : `webView加载失败 ${message}`),
  };
  return { webPage, onBack, title: params.title || pageTitle };
}
