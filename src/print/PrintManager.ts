import type { BillType } from '../bill/BillType';
import { stores } from '../core/stores';
import { LocalRequireSettingSvc, SettingKeys } from '../settings/LocalRequireSettingSvc';
import { Print3TemplateManager } from './Print3TemplateManager';

export class PrintManager {
  private static readonly instance = new PrintManager();

  static shared() {
    return PrintManager.instance;
  }

  readonly print3TemplateManager = new Print3TemplateManager();

  /** Printing follows templates: as the user chose, else this device, else the unit. */
  get isPrintV3(): boolean {
    const { userParams, businessParams } = stores.commonStore;
    if (userParams.print_userPrintMode) return Number(userParams.print_userPrintMode) === 1;
    const ofDevice = LocalRequireSettingSvc.shared().settings.get(
      SettingKeys.LOCAL_PRINT_M_SETTING,
    );
    if (typeof ofDevice === 'boolean') return ofDevice;
    return Number.parseInt(businessParams.print_printMode ?? '0', 10) > 1;
  }

  /** Whether bills of this kind are printed as soon as they are saved. */
  async autoPrint(_billType: BillType): Promise<boolean> {
    return false;
  }
}
