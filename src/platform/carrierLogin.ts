/** "1000" is success. */
export interface CarrierResult {
  code: string;
  /** For the result of the authorisation page: the token that stands for the phone's number. */
  data?: string;
}

interface Options {
  appName: string;
  themeColor: string;
  logoImg: string;
  firstAgreement: string;
  firstUrl: string;
  secondAgreement: string;
  secondUrl: string;
}

type Listener = (result: CarrierResult) => void;

const NO_CARRIER: CarrierResult = { code: '-1' };

const listeners = new Set<Listener>();

/** Login with the number of the phone itself. Without a carrier's service no number is ever found. */
export const carrierLogin = {
  init: async (_appId: string, _options: Options): Promise<CarrierResult> => NO_CARRIER,
  prePhoneNum: async (): Promise<CarrierResult> => NO_CARRIER,
  startAuthPage(_options: { isDark: boolean }) {
    carrierLogin.emit(NO_CARRIER);
  },
  dismiss() {},

  /** What the authorisation page reports. */
  subscribe(listener: Listener): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  emit(result: CarrierResult) {
    for (const listener of listeners) listener(result);
  },
};
