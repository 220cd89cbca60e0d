import axios, { type AxiosAdapter, type AxiosError, type AxiosRequestConfig } from 'axios';
import { AppConfig } from '../core/AppConfig';
import { followShopClock } from '../core/numbers/DateUtl';
import { t } from '../core/texts/i18n';
import { crashReport } from '../platform/crashReport';
import { netStatus } from '../platform/netStatus';
import { crashUploadInterceptor, getStatusTextByInfo } from './crashUploadInterceptor';
import { isCancel } from './isCancel';
import { KZError, type Refused } from './KZError';
import { NetErrorType } from './NetErrorType';
import { readFlags } from './readFlags';

export interface ServerResponse<Data = unknown> {
  code?: number;
  msg?: string;
  data: Data;
  subCode?: number;
  msgId?: string;
  /** The request's number in the server's log. */
  globalId?: string;
}

/** What a request sends. */
export interface Params {
  apiKey?: string;
  /** What stands in the address besides. */
  urlParams?: object;
  [field: string]: unknown;
}

export interface RequestOptions {
  /** Milliseconds. */
  timeout?: number;
  /** How often a failed request may be sent again. */
  repeatTimes?: number;
  needEncryption?: boolean;
  httpHeader?: Record<string, string>;
  cancelHandle?: { signal: AbortSignal };
}

interface RequestConfig {
  commonParams: Params;
  commonUrlParams: Params;
  requestInterceptor?: (params: Params, options: RequestOptions) => Params;
  defaultResultFilterInterceptor?: <Reply>(response: Reply, request: AxiosRequestConfig) => Reply;
  /** Hears of a failure before its caller, who gets what comes back. */
  onFailure?: (error: KZError, params: Params) => Promise<KZError>;
  repeatTimes: number;
  errorMessage: {
    TimeOutMg: string;
    NotInternetMg: string;
    HttpErrorMg: string;
    BusinessErrorMg: string;
  };
  useSignalTimeout: boolean;
  serverList?: string[];
  sdnSvc?: {
    setCurrentUseLineByCode(code: string, url: string): void;
    fetchFastestUrl(): Promise<string | undefined>;
    lineFailed(requestUrl: string): void;
  };
  userInfo?: unknown;
  /** What carries the requests, when it isn't the network. */
  adapter?: AxiosAdapter;
}

const DEFAULT_TIMEOUT_MS = 30_000;

const config: RequestConfig = {
  commonParams: { language: 'zh-cn' },
  commonUrlParams: {},
  // A write that timed out may have arrived: only who asks for it gets a repeat.
  repeatTimes: 0,
  errorMessage: {
    get TimeOutMg() {
      return t('requestTimeOut');
    },
    get NotInternetMg() {
      return t('notConnected');
    },
    get HttpErrorMg() {
      return t('serverFailed');
    },
    BusinessErrorMg: '',
  },
  // Android's own time-out ends with the connection, however long the answer takes.
  useSignalTimeout: true,
};

const http = axios.create();
const inFlight = new Set<AbortController>();

const toText = (value: unknown) =>
  typeof value === 'object' ? JSON.stringify(value) : String(value);

const givenFields = (params: Params) =>
  Object.entries(params).filter(([, value]) => value !== undefined);

function encodeParams(params: Params) {
  return givenFields(params)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(toText(value))}`)
    .join('&');
}

function encodeMultipart(params: Params) {
  const form = new FormData();
  for (const [name, value] of givenFields(params)) {
    form.append(name, name === 'file' ? (value as Blob) : toText(value));
  }
  return form;
}

function encodeUrl(path: string, params: Params) {
  const { urlParams } = params;
  delete params.urlParams;
  const query = encodeParams({ ...config.commonUrlParams, ...urlParams });
  if (!query) return path;
  return path + (path.includes('?') ? '&' : '?') + query;
}

function checkAnswer(answer: Refused | string | undefined) {
  // The sign-in page of a public Wi-Fi also answers with success.
  if (typeof answer === 'string' && answer) {
    throw new KZError(NetErrorType.HttpError, config.errorMessage.HttpErrorMg);
  }
  const refusal = answer as Refused | undefined;
  if (Number(refusal?.code) < 0) {
    throw new KZError(NetErrorType.BusinessError, 'BusinessError', {
      errorCode: refusal?.code,
      extErrorInfo: refusal,
    });
  }
}

async function getKZError(error: AxiosError & Partial<KZError>, timedOut: boolean) {
  const { code, errorCode, extErrorInfo } = error;
  const { errorMessage } = config;
  const details = { code, errorCode, extErrorInfo };
  if (timedOut) {
    return new KZError(NetErrorType.TimeOut, errorMessage.TimeOutMg, { code: 'ECONNABORTED' });
  }
  if (axios.isCancel(error)) {
    return new KZError(NetErrorType.cancelRequest, 'cancel request', details);
  }
  if (error.type === NetErrorType.HttpError) return error as KZError;
  if (error.message.startsWith('BusinessError')) {
    const message = errorMessage.BusinessErrorMg || extErrorInfo?.msg || t('serverRefused');
    return new KZError(NetErrorType.BusinessError, message, details);
  }
  if (error.response) {
    const { status, data } = error.response;
    return new KZError(NetErrorType.HttpError, `${errorMessage.HttpErrorMg}(${status})`, {
      ...details,
      response: { status, data },
    });
  }
  if (error.request) {
    if (/timeout|超时/.test(error.message)) {
      return new KZError(NetErrorType.TimeOut, errorMessage.TimeOutMg, details);
    }
    const isConnected = await netStatus.isConnected().catch(() => undefined);
    if (isConnected === false) {
      return new KZError(NetErrorType.NotInternet, errorMessage.NotInternetMg, details);
    }
    const isPlain = error.message === 'Network Error';
    const reason = isPlain ? t('serverUnreachable') : error.message;
    const message = t('connectionFailed', { reason });
    return new KZError(NetErrorType.UnknownError, message, details);
  }
  return new KZError(NetErrorType.requestSettingError, error.message, details);
}

const NEVER_REPEATED: NetErrorType[] = [
  NetErrorType.BusinessError,
  NetErrorType.cancelRequest,
  NetErrorType.requestSettingError,
];

async function switchFastUrl(failedUrl: string) {
  const { serverList = [], sdnSvc } = config;
  if (!serverList.length) {
    const url = await sdnSvc?.fetchFastestUrl().catch(() => undefined);
    if (url?.startsWith('http')) NetClient.setBaseUrl(url);
    return;
  }
  const url = serverList[(serverList.indexOf(failedUrl) + 1) % serverList.length];
  NetClient.setBaseUrl(url);
  if (serverList.length > 1) sdnSvc?.setCurrentUseLineByCode('base', url);
}

async function leaveFailedLine(requestUrl: string, baseUrl: string, type: NetErrorType) {
  const isOnBaseLine = !/^https?:/.test(requestUrl);
  if (type === NetErrorType.UnknownError && isOnBaseLine) {
    // Another request may have switched already.
    if (http.defaults.baseURL === baseUrl) await switchFastUrl(baseUrl);
  } else if (type === NetErrorType.UnknownError || type === NetErrorType.TimeOut) {
    config.sdnSvc?.lineFailed(isOnBaseLine ? baseUrl : requestUrl);
  }
}

function report(error: KZError, requestData: Params = {}) {
  const { type, errorCode, extErrorInfo, response } = error;
  const isOfTheLine = [
    NetErrorType.TimeOut,
    NetErrorType.NotInternet,
    NetErrorType.UnknownError,
  ].includes(type as 'TimeOut');
  const info = {
    requestData,
    responseData: extErrorInfo,
    status: response?.status,
    // The message stands in the user's language, which the filter doesn't know.
    error: isOfTheLine ? new Error('timeout') : error,
  };
  if (isCancel(error) || !crashUploadInterceptor(info)) return;
  crashReport.captureException(error, {
    tags: {
      type: 'request',
      apiKey: String(requestData.apiKey),
      status: getStatusTextByInfo(info, errorCode),
    },
  });
}

async function sendOnce<Data>(
  request: AxiosRequestConfig,
  options: RequestOptions,
  all: AbortSignal,
): Promise<ServerResponse<Data>> {
  const timeoutMs = options.timeout ?? DEFAULT_TIMEOUT_MS;
  const once = new AbortController();
  const abort = () => once.abort();
  let timedOut = false;
  const timer = config.useSignalTimeout
    ? setTimeout(() => {
        timedOut = !once.signal.aborted;
        abort();
      }, timeoutMs)
    : undefined;
  const signals = [all, options.cancelHandle?.signal];
  for (const signal of signals) {
    signal?.addEventListener('abort', abort);
    if (signal?.aborted) abort();
  }
  const askedAt = Date.now();
  try {
    const { data } = await http.request({
      ...request,
      headers: options.httpHeader,
      timeout: config.useSignalTimeout ? 0 : timeoutMs,
      signal: once.signal,
      ...(config.adapter && { adapter: config.adapter }),
    });
    followShopClock(data?.shopTime, askedAt);
    const filter = config.defaultResultFilterInterceptor;
    if (filter) return filter(data, request);
    checkAnswer(data);
    readFlags(data?.data);
    return data;
  } catch (error) {
    throw await getKZError(error as AxiosError, timedOut);
  } finally {
    clearTimeout(timer);
    for (const signal of signals) signal?.removeEventListener('abort', abort);
  }
}

async function send<Data>(request: AxiosRequestConfig, options: RequestOptions) {
  const limit = options.repeatTimes ?? config.repeatTimes;
  const controller = new AbortController();
  inFlight.add(controller);
  try {
    for (let repeats = 0; ; repeats += 1) {
      const baseUrl = http.defaults.baseURL ?? '';
      try {
        return await sendOnce<Data>(request, options, controller.signal);
      } catch (thrown) {
        const error = thrown as KZError;
        await leaveFailedLine(request.url ?? '', baseUrl, error.type);
        if (NEVER_REPEATED.includes(error.type) || repeats >= limit) {
          report(error, request.data);
          throw (await config.onFailure?.(error, request.data ?? {})) ?? error;
        }
      }
    }
  } finally {
    inFlight.delete(controller);
  }
}

async function postEncrypted<Data>(path: string, data: Params, options: RequestOptions) {
  const { EncryptSvc } = await import('./EncryptSvc');
  const encryptSvc = EncryptSvc.getInstance(NetClient);
  const { secured, key } = await encryptSvc.encrypt(data);
  try {
    const url = encodeUrl(path, secured);
    const answer = await send<{ val: string }>({ method: 'POST', url, data: secured }, options);
    return encryptSvc.decryptRes<Data>(answer, key);
  } catch (error) {
    const type = (error as KZError).type as NetErrorType | undefined;
    if (!type || type === NetErrorType.BusinessError) encryptSvc.forgetKey();
    throw error;
  }
}

/** The one way to the servers. Answers are the server's own records, failures are `KZError`s. */
export const NetClient = {
  init() {
    http.defaults.baseURL = AppConfig.serverUrl;
    http.defaults.headers.post['Content-Type'] = 'application/x-www-form-urlencoded';
    http.defaults.paramsSerializer = { serialize: encodeParams };
    http.defaults.transformRequest = [
      (params, headers) => {
        if (!params) return params;
        const type = headers['Content-Type'];
        if (type === 'multipart/form-data') return encodeMultipart(params);
        return type === 'application/json' ? JSON.stringify(params) : encodeParams(params);
      },
    ];
  },

  async post<Data = unknown>(
    path: string,
    params: Params,
    options: RequestOptions = {},
  ): Promise<ServerResponse<Data>> {
    const used = { ...options };
    const own = config.requestInterceptor?.(params, used) ?? params;
    const data = { ...config.commonParams, ...own };
    if (used.needEncryption) return postEncrypted<Data>(path, data, used);
    const url = encodeUrl(path, data);
    return send({ method: 'POST', url, data }, used);
  },

  postFullUrl<Data = unknown>(url: string, params: Params, options?: RequestOptions) {
    return NetClient.post<Data>(url, params, options);
  },

  get<Data>(path: string, params: Params): Promise<ServerResponse<Data>> {
    return send({ method: 'GET', url: path, params }, {});
  },

  setCommonParams(fields: Params) {
    config.commonParams = { ...config.commonParams, ...fields };
  },

  setBaseUrl(url: string) {
    http.defaults.baseURL = url;
  },

  setRequestConfig(fields: Partial<RequestConfig>) {
    Object.assign(config, fields);
  },

  /** Whether somebody waits for an answer. */
  isBusy: () => inFlight.size > 0,

  cancelAllRequest() {
    for (const controller of inFlight) controller.abort();
  },
};

NetClient.init();
