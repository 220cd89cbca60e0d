/*
 * Sends requests to the servers and turns each outcome into an answer or a typed error. post
 * merges the common fields and goes through postEncrypted if asked to; send then repeats sendOnce
 * while the limit and the kind of error allow it, and leaves a failed line between attempts.
 * sendOnce does one exchange through the configured adapter, with a time limit and cancelling. The
 * settings, the base address and the set of running requests are shared by all calls, so a switch
 * made for one request holds for the others.
 */
import { AppConfig } from '../core/AppConfig';
import { followShopClock } from '../core/numbers/DateUtl';
import { t } from '../core/texts/i18n';
import { crashReport } from '../platform/crashReport';
import { netStatus } from '../platform/netStatus';
import { cancelled } from './cancelled';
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

/** A request as it goes out. */
export interface Outgoing {
  method: 'GET' | 'POST';
  url: string;
  headers?: Record<string, string>;
  data?: string | FormData;
  signal: AbortSignal;
}

interface RequestConfig {
  commonParams: Params;
  commonUrlParams: Params;
  requestInterceptor?: (params: Params, options: RequestOptions) => Params;
  /** Hears of a failure before its caller, who gets what comes back. */
  onFailure?: (error: KZError, params: Params) => Promise<KZError>;
  repeatTimes: number;
  errorMessage: {
    TimeOutMg: string;
    NotInternetMg: string;
    HttpErrorMg: string;
    BusinessErrorMg: string;
  };
  /**
   * When this has entries, a failed address is followed by the next one in the list; when it is
   * empty, sdnSvc is asked for the fastest.
   */
  serverList?: string[];
  sdnSvc?: {
    setCurrentUseLineByCode(code: string, url: string): void;
    fetchFastestUrl(): Promise<string | undefined>;
    lineFailed(requestUrl: string): void;
  };
  userInfo?: unknown;
  /** Carries the requests, and gives what the server answers. */
  adapter: (request: Outgoing) => Promise<unknown>;
}

const DEFAULT_TIMEOUT_MS = 30_000;

const config: RequestConfig = {
  commonParams: { language: 'zh-cn' },
  commonUrlParams: {},
  // A write that timed out may have arrived: only who asks for it gets a repeat.
  repeatTimes: 0,
  errorMessage: {
    // Getters look the text up at each failure, so it follows the language in use at that moment.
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
  adapter: overNetwork,
};

let baseUrl = AppConfig.serverUrl;
/**
 * One controller stands for a request with all its repeats.
 */
const inFlight = new Set<AbortController>();

const toText = (value: unknown) =>
  typeof value === 'object' ? JSON.stringify(value) : String(value);

/** What is asked of the client. */
interface Sent extends Pick<Outgoing, 'method' | 'url'> {
  /** The form of a POST. */
  data?: Params;
  /** What stands in the address of a GET. */
  params?: Params;
}

/**
 * Drops undefined alone; null, false and empty texts are sent.
 */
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
    // A field named file goes in as it is, since turning it into text would lose its contents.
    form.append(name, name === 'file' ? (value as Blob) : toText(value));
  }
  return form;
}

function encodeUrl(path: string, params: Params) {
  const { urlParams } = params;
  // This changes the given record, so callers pass a copy of their own, and call it before the
  // body is encoded; otherwise urlParams would go into the form as well.
  delete params.urlParams;
  const query = encodeParams({ ...config.commonUrlParams, ...urlParams });
  if (!query) return path;
  return path + (path.includes('?') ? '&' : '?') + query;
}

const fullUrl = (url: string) =>
  /^https?:/.test(url) ? url : `${baseUrl.replace(/\/+$/, '')}/${url.replace(/^\/+/, '')}`;

function parsed(text: string) {
  try {
    return JSON.parse(text);
  } catch {
    // Text that isn't JSON, an empty body included, is handed on as a string, by which checkAnswer
    // knows that no server record came.
    return text;
  }
}

async function overNetwork({ url, data: body, ...request }: Outgoing) {
  // Some servers write XML as well, and pages for whoever takes anything.
  const headers = { Accept: 'application/json, */*', ...request.headers };
  const answer = await fetch(fullUrl(url), { ...request, headers, body });
  const data = parsed(await answer.text());
  const { ok, status } = answer;
  // fetch resolves for failing statuses too, so they have to be turned into errors here.
  if (ok) return data;
  const message = `${config.errorMessage.HttpErrorMg}(${status})`;
  throw new KZError(NetErrorType.HttpError, message, { response: { status, data } });
}

const FORM = 'application/x-www-form-urlencoded';
const MULTIPART = 'multipart/form-data';

/**
 * Params make a GET without a body. Otherwise the Content-Type picks the encoding of the body, and
 * a request without one is sent as a form.
 */
function outgoing({ method, url, data = {}, params }: Sent, headers: Record<string, string> = {}) {
  if (params) return { method, url: `${url}?${encodeParams(params)}`, headers };
  const { 'Content-Type': type = FORM, ...others } = headers;
  // What sends the parts of such a form says itself where they end.
  if (type === MULTIPART) return { method, url, headers: others, data: encodeMultipart(data) };
  const encode = type === 'application/json' ? JSON.stringify : encodeParams;
  return { method, url, headers: { ...others, 'Content-Type': type }, data: encode(data) };
}

function checkAnswer(answer: Refused | string | undefined) {
  const { HttpErrorMg, BusinessErrorMg } = config.errorMessage;
  // The sign-in page of a public Wi-Fi also answers with success, and a proxy says nothing when its server breaks down.
  if (typeof answer === 'string') throw new KZError(NetErrorType.HttpError, HttpErrorMg);
  // Just negative codes refuse. A missing code becomes NaN, for which the comparison is false, so
  // { data: {} } passes.
  if (Number(answer?.code) < 0) {
    const message = BusinessErrorMg || answer?.msg || t('serverRefused');
    const details = { errorCode: answer?.code, extErrorInfo: answer };
    throw new KZError(NetErrorType.BusinessError, message, details);
  }
}

/** Nobody has answered. */
async function lineFailure() {
  // If the state of the connection can't be read, the device counts as connected and the failure
  // is put down to the line.
  const isConnected = await netStatus.isConnected().catch(() => undefined);
  if (isConnected === false) {
    return new KZError(NetErrorType.NotInternet, config.errorMessage.NotInternetMg);
  }
  return new KZError(NetErrorType.UnknownError, t('connectionFailed'));
}

/**
 * A refusal is already the server's answer, a cancel is wanted, and a request that couldn't be
 * built would fail again.
 */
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
  // Goes round the list: of three servers, index 2 is followed by (2 + 1) % 3 = 0. An address not
  // in the list gives -1 and so leads to the first.
  const url = serverList[(serverList.indexOf(failedUrl) + 1) % serverList.length];
  NetClient.setBaseUrl(url);
  if (serverList.length > 1) sdnSvc?.setCurrentUseLineByCode('base', url);
}

/**
 * A broken connection on the base line switches at once. A time-out may just be a slow answer, so
 * there sdnSvc is merely told to check the line, as it is for absolute addresses.
 */
async function leaveFailedLine(requestUrl: string, usedUrl: string, type: NetErrorType) {
  const isOnBaseLine = !/^https?:/.test(requestUrl);
  if (type === NetErrorType.UnknownError && isOnBaseLine) {
    // Another request may have switched already.
    if (baseUrl === usedUrl) await switchFastUrl(usedUrl);
  } else if (type === NetErrorType.UnknownError || type === NetErrorType.TimeOut) {
    config.sdnSvc?.lineFailed(isOnBaseLine ? usedUrl : requestUrl);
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
  // The request's data helps the filter decide, but of its fields just apiKey goes into the tags.
  crashReport.captureException(error, {
    tags: {
      type: 'request',
      apiKey: String(requestData.apiKey),
      status: getStatusTextByInfo(info, errorCode),
    },
  });
}

async function sendOnce<Data>(
  request: Sent,
  options: RequestOptions,
  all: AbortSignal,
): Promise<ServerResponse<Data>> {
  // Joins three reasons to stop, the time limit, the caller's handle and cancelAllRequest, into
  // the one signal that the adapter gets.
  const once = new AbortController();
  const { signal } = once;
  const abort = () => once.abort();
  let timedOut = false;
  const timer = setTimeout(() => {
    // Stays false if somebody cancelled before, so that a cancel isn't taken for a time-out.
    timedOut = !signal.aborted;
    abort();
  }, options.timeout ?? DEFAULT_TIMEOUT_MS);
  const signals = [all, options.cancelHandle?.signal];
  for (const one of signals) {
    one?.addEventListener('abort', abort);
    // A signal that is already aborted fires no further event, so it is looked at once by hand.
    if (one?.aborted) abort();
  }
  const askedAt = Date.now();
  // Called before sending and again after the answer, because an adapter may pay no heed to the
  // signal.
  const goOn = () => {
    if (signal.aborted) throw cancelled();
  };
  let isSent = false;
  try {
    const form = outgoing(request, options.httpHeader);
    goOn();
    isSent = true;
    const answer = (await config.adapter({ ...form, signal })) as Refused & { shopTime?: string };
    goOn();
    // Comes before checkAnswer, which throws on a refusal, so that the time in a refusal is used
    // too.
    followShopClock(answer?.shopTime, askedAt);
    checkAnswer(answer);
    // Works on the record in place; the answer returned below holds the changed values.
    readFlags(answer?.data as object);
    return answer as ServerResponse<Data>;
  } catch (error) {
    // The order matters: a time-out also aborts the signal and would otherwise pass for a cancel.
    // Errors with a type are finished. For the rest, isSent tells a failed connection from a
    // request that couldn't be built.
    if (timedOut) throw new KZError(NetErrorType.TimeOut, config.errorMessage.TimeOutMg);
    if (signal.aborted) throw cancelled();
    if ((error as KZError).type) throw error;
    if (isSent) throw await lineFailure();
    throw new KZError(NetErrorType.requestSettingError, (error as Error).message);
  } finally {
    clearTimeout(timer);
    // A caller's signal may outlive this attempt and would gather a listener with each one.
    for (const one of signals) one?.removeEventListener('abort', abort);
  }
}

async function send<Data>(request: Sent, options: RequestOptions) {
  const limit = options.repeatTimes ?? config.repeatTimes;
  const controller = new AbortController();
  inFlight.add(controller);
  try {
    // Has no end condition, since it leaves by return or throw. A limit of 2 lets repeats run
    // through 0, 1 and 2, which makes three attempts.
    for (let repeats = 0; ; repeats += 1) {
      // Remembered before waiting, as another request may change the base address meanwhile.
      const usedUrl = baseUrl;
      try {
        return await sendOnce<Data>(request, options, controller.signal);
      } catch (thrown) {
        const error = thrown as KZError;
        // Done after the last attempt as well, so that the requests that follow start on a better
        // line.
        await leaveFailedLine(request.url, usedUrl, error.type);
        if (NEVER_REPEATED.includes(error.type) || repeats >= limit) {
          report(error, request.data);
          // onFailure may replace the error; if it gives nothing, the original is thrown.
          throw (await config.onFailure?.(error, request.data ?? {})) ?? error;
        }
      }
    }
  } finally {
    inFlight.delete(controller);
  }
}

/**
 * Wraps send between encrypt and decryptRes. The key is kept from the first step, so the answer is
 * opened with the one it was asked under even if another request has dropped it from the service
 * meanwhile.
 */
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
    // An error without a type comes from opening the answer, and a refusal may mean that the
    // gateway no longer knows the key. After a time-out or a lost line the key is still good and
    // stays.
    if (!type || type === NetErrorType.BusinessError) encryptSvc.forgetKey();
    throw error;
  }
}

/** The one way to the servers. Answers are the server's own records, failures are `KZError`s. */
export const NetClient = {
  async post<Data = unknown>(
    path: string,
    params: Params,
    options: RequestOptions = {},
  ): Promise<ServerResponse<Data>> {
    // The interceptor gets a copy of the options, so it can set needEncryption, for example,
    // without changing the caller's object.
    const used = { ...options };
    const own = config.requestInterceptor?.(params, used) ?? params;
    // Later fields win: the request's own values replace common ones of the same name, even by an
    // empty text.
    const data = { ...config.commonParams, ...own };
    if (used.needEncryption) return postEncrypted<Data>(path, data, used);
    const url = encodeUrl(path, data);
    return send({ method: 'POST', url, data }, used);
  },

  postFullUrl<Data = unknown>(url: string, params: Params, options?: RequestOptions) {
    return NetClient.post<Data>(url, params, options);
  },

  // Goes past the interceptor and the common fields, and uses the default time limit and number of
  // repeats.
  get<Data>(path: string, params: Params): Promise<ServerResponse<Data>> {
    return send({ method: 'GET', url: path, params }, {});
  },

  setCommonParams(fields: Params) {
    config.commonParams = { ...config.commonParams, ...fields };
  },

  setBaseUrl(url: string) {
    baseUrl = url;
  },

  // Replaces whole entries: commonParams given here drops the earlier ones, language included,
  // whereas setCommonParams adds to them.
  setRequestConfig(fields: Partial<RequestConfig>) {
    Object.assign(config, fields);
  },

  /** Whether somebody waits for an answer. */
  isBusy: () => inFlight.size > 0,

  cancelAllRequest() {
    // Reaches the requests running now, between repeats too; later ones get controllers of their
    // own.
    for (const controller of inFlight) controller.abort();
  },
};
