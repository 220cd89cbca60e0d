/*
 * Names the actions that a saved transfer may offer, and turns pairs of action and condition into
 * the ones to show, each with its title and icon.
 */
import { IconConfigs } from '../../../components/icons/IconConfigs';
import type { IconFontProps } from '../../../components/icons/IconFont';
import type { TextKey } from '../../../core/texts/i18n';

/** What one can do with a saved transfer. */
export const DetailOptions = {
  PRINT: 'print',
  ADD: 'add',
  EDIT: 'edit',
  SCAN_CHECK: 'scanCheck',
  INV_IN: 'invIn',
  ROLLBACK: 'rollback',
  CANCELLATION: 'cancellation',
  PRINTTAG: 'printTag',
} as const;

export type DetailOption = (typeof DetailOptions)[keyof typeof DetailOptions];

export interface DetailAction {
  key: DetailOption;
  title: TextKey;
  iconConfig: IconFontProps;
}

/**
 * The Record type demands an entry for each DetailOption, so a new action without title and icon
 * doesn't compile.
 */
const looks: Record<DetailOption, [title: TextKey, iconConfig: IconFontProps]> = {
  print: ['print', IconConfigs.printRed],
  add: ['copyBill', IconConfigs.copyRed],
  edit: ['edit', IconConfigs.billEditRed],
  scanCheck: ['scanAndCheckGoods', { name: 'kuaijiegongneng-saomaruku', size: 24 }],
  invIn: ['receiveTransfer', IconConfigs.billEditRed],
  rollback: ['rollBackTransfer', IconConfigs.rollback],
  cancellation: ['cancelBill', IconConfigs.billInvalid],
  printTag: ['printTags', IconConfigs.print],
};

/** The actions whose condition holds, ready to be shown. */
export const actionsOf = (...offers: [key: DetailOption, isOffered: boolean][]): DetailAction[] =>
  offers.flatMap(([key, isOffered]) => {
    // An empty array makes flatMap drop the offer, so the order of the arguments is the order
    // shown. From ['print', false] and ['edit', true] only the edit action comes out.
    const [title, iconConfig] = looks[key];
    return isOffered ? { key, title, iconConfig } : [];
  });
