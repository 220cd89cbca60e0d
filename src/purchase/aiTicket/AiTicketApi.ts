import { operation, type Rows } from '../../net/operation';

export const ITicketStatus = { Failed: -1, Parsing: 1, Success: 2, Created: 3 } as const;

/** A ticket is a picture or a link. */
export const AI_TICKET_TYPE_ID = { doc: 1, link: 2 } as const;

/** A photograph that the server reads, or has read. */
export interface ReadingTask {
  id: number;
  type: number;
  state: number;
  /** Why nothing could be read. */
  reason?: string;
  docId?: string;
  link?: string;
  createdDate: string;
  /** The purchase that it became, or with `isOrder` the order. */
  purBillId?: number;
  isOrder?: number;
}

interface Photographed {
  docId?: string;
  link?: string;
  /** 1 for the label on a garment. */
  isLabel?: number;
  hashKey: string;
}

const save = operation<{ val: number }>('vx-rofa-ocrTicket-save');

export const AiTicketApi = {
  ocrTicket: (params: Photographed) => save({ jsonParam: { ...params } }),
  getOcrTicketList: operation<Rows<ReadingTask>>('vx-rofa-ocrTicket-list'),
  /** The shop's own goods that have the label. */
  checkLabelExist: operation<{ tenantSpuId?: number }>('vx-rofa-ocrTicket-labelExistSpu'),
  deleteOcrTicketTask: operation('vx-rofa-ocrTicket-delete'),
};
