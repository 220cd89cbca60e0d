import { operation } from '../../net/operation';

/** How a customer gets the ticket of a bill on his phone. */
export interface ElectronicTicket {
  /** What he scans with it. */
  qrCode?: string;
  /** Whose phone gets the tickets already. */
  ebUserShopId?: string;
  nickName?: string;
  avatar?: string;
}

const load = operation<ElectronicTicket>('vx-config-loadElectronQRCode');

export const ElectronicTicketSvc = {
  load: (billId: number | undefined, bizType: number) => load({ billId, bizType }),
  unbind: operation('vx-config-unBindElectronTicket'),
};
