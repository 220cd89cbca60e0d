import { nativeLog } from '../../platform/nativeLog';
import { AppConfig } from '../AppConfig';
import { LogTypeEnum } from './LogTypeEnum';
import { maskSecrets } from './maskSecrets';

type LogConfig = Parameters<typeof nativeLog.setup>[0];

let setupConfig = {} as LogConfig;
let interceptor: ((message: string) => void) | undefined;

export const AppLogger = {
  setup(config: LogConfig) {
    setupConfig = config;
    nativeLog.setup(config);
  },

  log(type: LogTypeEnum, message: string, _ignored?: boolean) {
    const text = maskSecrets(message);
    nativeLog.log(type, text);
    interceptor?.(text);
  },

  logDefault(message: string) {
    AppLogger.log(LogTypeEnum.CodeLog, message);
  },

  loganFlush() {
    nativeLog.flush();
  },

  /** Fields given by an earlier call and not repeated are dropped. */
  setExtraInfo(extra: Record<string, unknown>) {
    nativeLog.setParams({ ...setupConfig, ...extra });
  },

  setLogInterceptor(fn: (message: string) => void) {
    interceptor = fn;
  },

  uploadLogFile(key: string) {
    return nativeLog.upload(key);
  },

  /** The newest day first. */
  async allFilesInfo() {
    return Object.keys(await nativeLog.filesInfo())
      .sort()
      .reverse();
  },
};

declare global {
  var kzlog: (message: string) => void;
  var kzconsole: { log: (message: string) => void };
}

/** The first step of the start: everything after it may log. */
export function setupLogger() {
  AppLogger.setup({ ...AppConfig.loganConfig, product: 'Quillo' });
  globalThis.kzlog = AppLogger.logDefault;
  globalThis.kzconsole = { log: AppLogger.logDefault };
}
