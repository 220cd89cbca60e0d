import { i18n } from '../core/texts/i18n';
import { LanguageType } from './LanguageType';
import type { SceneType } from './SceneType';

export const ConnectType = { bluetooth: 1, cloudBox: 3 } as const;

/** A template: one printer in one scene. */
export interface PrintTemplate {
  /** Missing until it is saved. */
  id?: number;
  /** The shop whose template it is. */
  clientDeviceNo?: number | string;
  connectTypeId?: (typeof ConnectType)[keyof typeof ConnectType];
  printerTypeId?: number;
  /** Of a cloud box, like the check code. */
  code?: string;
  checkCode?: string;
  flag?: number;
  printChannelId?: number;
  scene?: SceneType;
  name: string;
  pauseTime: number;
  printLanguage: LanguageType;
  printerType: string;
  printerMac?: string;
  /** Copies by the code that the print settings give a kind of bill. */
  printNumMap: Map<string, number>;
}

/** A template as the print server keeps it: what printers don't share lies in `params`. */
export interface StoredTemplate
  extends Partial<
    Omit<
      PrintTemplate,
      'name' | 'pauseTime' | 'printLanguage' | 'printerType' | 'printerMac' | 'printNumMap'
    >
  > {
  params?: string;
  printCount?: number;
  hideUsers?: (number | string)[];
  templateName?: string;
}

function paramsOf(text = '{}') {
  try {
    const params = JSON.parse(text);
    return { ...params, printerMac: params.printerMac || '' };
  } catch {
    return {};
  }
}

export function templateFrom(object: StoredTemplate): PrintTemplate {
  const { name, pauseTime, printLanguage, printerType, printerMac, printNumObj } = paramsOf(
    object.params,
  );
  return {
    id: object.id,
    clientDeviceNo: object.clientDeviceNo,
    connectTypeId: object.connectTypeId,
    printerTypeId: object.printerTypeId,
    code: object.code,
    checkCode: object.checkCode,
    flag: object.flag,
    printChannelId: object.printChannelId,
    scene: object.scene,
    name: name || '',
    pauseTime: pauseTime || 0,
    printLanguage: printLanguage || LanguageType.ZH,
    printerType: String(printerType || ''),
    printerMac,
    printNumMap: new Map(Object.entries(printNumObj ?? {})),
  };
}

/** What printers know of the languages that the application speaks; others get English. */
const READERS_LANGUAGES: Record<string, LanguageType> = {
  'zh-Hans-CN': LanguageType.ZH,
  'zh-Hant-CN': LanguageType.ZH_TW,
  'zh-Hant-TW': LanguageType.ZH_TW,
  ru: LanguageType.RU,
};

/** A printer that nobody has set up yet. Its papers are for people who read what its shop reads. */
export const newPrinter = (object: StoredTemplate = {}): PrintTemplate => ({
  ...templateFrom(object),
  printLanguage: READERS_LANGUAGES[i18n.locale] ?? LanguageType.EN,
});

export function storedTemplate(record: PrintTemplate): StoredTemplate {
  const object = {
    id: record.id,
    clientDeviceNo: record.clientDeviceNo,
    connectTypeId: record.connectTypeId,
    printerTypeId: record.printerTypeId,
    code: record.code,
    flag: record.flag,
    printChannelId: record.printChannelId,
    scene: record.scene,
    params: JSON.stringify({
      name: record.name || '',
      printerMac: record.printerMac || '',
      printNumObj: Object.fromEntries(record.printNumMap ?? []),
      pauseTime: record.pauseTime || 0,
      printLanguage: record.printLanguage || LanguageType.ZH,
      printerType: record.printerType || '',
    }),
    printCount: 2,
  };
  return Object.fromEntries(Object.entries(object).filter(([, value]) => value != null));
}
