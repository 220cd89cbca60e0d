/*
 * Fetches the request that waits for the owner and sends back a verdict for each of its shops.
 * Allowing and refusing go through the same private method and differ in the test that they hand
 * to it.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { Ticked } from '../../../components/list/Ticked';
import { operation, type Rows } from '../../../net/operation';

/**
 * Further fields of a row are kept, as the whole row is sent back with the answer.
 */
interface RequestedShop {
  shopId: number;
  shopName?: string;
  [field: string]: unknown;
}

/** The head office of a chain wants to see the reports of some shops. */
export interface ReportRequest {
  chainName: string;
  chainUniCode: string;
  rows: RequestedShop[];
}

interface Report {
  name: string;
}

const request = operation<Partial<ReportRequest> | undefined>(
  'vx-rofa-report-shop-permissions-request',
);
const reportNameList = operation<Rows<Report>>('vx-rofa-report-shop-permissions-reportNameList');
const audit = operation('vx-rofa-report-shop-permissions-audit');

/** The request that waits for an answer. */
export async function fetchReportRequest(): Promise<ReportRequest | undefined> {
  const { data } = await request();
  const { chainName = '', chainUniCode = '', rows = [] } = data ?? {};
  // A request without shops counts as none, so a caller that gets one has at least one row.
  return rows.length ? { chainName, chainUniCode, rows } : undefined;
}

/** What the owner answers, for each shop. */
export class ReportRequestStore {
  reports: Report[] = [];
  readonly ticked = new Ticked<RequestedShop>(({ shopId }) => shopId);

  /**
   * Starts with every shop ticked, so the owner unticks what he refuses. The reports are replaced
   * as a whole, hence observed by reference.
   */
  constructor(readonly request: ReportRequest) {
    makeAutoObservable(this, { reports: observableRef, request: false });
    this.ticked.toggleAll(request.rows);
  }

  async fetchReports() {
    const { data } = await reportNameList();
    runInAction(() => {
      this.reports = data.rows ?? [];
    });
  }

  /** Allows the ticked shops and refuses the others. */
  resolveRequest() {
    return this.answer((shop) => this.ticked.has(shop));
  }

  rejectRequest() {
    return this.answer(() => false);
  }

  /**
   * Rows left unticked are sent too: with shops 11, 12 and 13 and 12 unticked, the results are
   * allowed, refused, allowed.
   */
  private async answer(isAllowed: (shop: RequestedShop) => boolean) {
    const { rows, chainUniCode } = this.request;
    const items = rows.map((shop) => ({
      ...shop,
      auditResult: isAllowed(shop) ? 'allowed' : 'refused',
    }));
    await audit({ jsonParam: { items, chainUniCode } });
  }
}
