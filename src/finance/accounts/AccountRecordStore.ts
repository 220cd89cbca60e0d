import { action, computed, makeObservable, observable } from 'mobx';
import { withBound } from '../../components/filter/dateBounds';
import { ListBaseStore, type ListParams, UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import { type AccountRecord, accountApi } from '../accountApi';
import { AccountRecordType } from './AccountRecordType';
import { accountRecordKind } from './accountRecordKinds';
import { balanceText, seesBalances } from './balanceText';

export const DIRECTIONS = ['all', 'in', 'out'] as const;

const FIRST_DAYS = 29;

/** With any of them one could work out the others, and what a supplier got. */
const seesAllBalances = () => seesBalances() && seesCosts();

/** A record without what the user may not see of it. */
function seenRecord({ money, balMoney, vxCaption, ...record }: AccountRecord): AccountRecord {
  const { bizType } = record;
  const isCost = accountRecordKind(bizType)?.isCost;
  const isOpening = Number(bizType) === AccountRecordType.opening;
  const isVeiled = isCost ? !seesCosts() : isOpening && !seesBalances();
  const isNamed = !isCost || PermissionSvc.hasGeneralPermission(Generals.provider);
  return {
    ...record,
    money: isVeiled ? undefined : money,
    balMoney: seesAllBalances() ? balMoney : undefined,
    vxCaption: isNamed ? vxCaption : { ...vxCaption, compId: '' },
  };
}

/** What came to an account and went from it in some days, the newest first. */
export class AccountRecordStore extends ListBaseStore<AccountRecord> {
  accId: number;
  accName: string;
  startDate = DateUtl.daysAgo(FIRST_DAYS);
  endDate = DateUtl.currentDate();
  direction: (typeof DIRECTIONS)[number] = 'all';
  override cellKey = 'key';

  constructor(account: { id: number; name: string }) {
    super();
    this.accId = account.id;
    this.accName = account.name;
    makeObservable(this, {
      accId: observable,
      accName: observable,
      startDate: observable,
      endDate: observable,
      direction: observable,
      sumItems: computed,
      setAccount: action,
      setDate: action,
      setDirection: action,
    });
  }

  setAccount({ id, name }: { id: number; name: string }) {
    this.accId = id;
    this.accName = name;
  }

  setDate(end: 'start' | 'end', day: Date) {
    const bounds = withBound({ start: this.startDate, end: this.endDate }, end, day, 'day');
    this.startDate = bounds.start ?? this.startDate;
    this.endDate = bounds.end ?? this.endDate;
  }

  setDirection(direction: (typeof DIRECTIONS)[number]) {
    this.direction = direction;
  }

  override formData(): ListParams {
    const { accId, startDate: proDateGte, endDate: proDateLte, direction } = this;
    return { accId, proDateGte, proDateLte, ...(direction !== 'all' && { direction }) };
  }

  /** A bill that is cancelled on a later day moves money on both. */
  async executeRequest(params: ListParams) {
    const { data, ...reply } = await accountApi.loadAccountRecord(params);
    const rows = data.rows?.map((row) => ({
      ...seenRecord(row),
      key: `${row.finIoId} ${row.proDate}`,
    }));
    return { ...reply, data: { ...data, rows } };
  }

  /** How the money of the days leads from one balance to the other. */
  get sumItems() {
    const isSeen = seesAllBalances();
    const { opening, in: moneyIn, out, closing } = isSeen ? this.sumInfo : {};
    const isUnread = this.isUnknown && isSeen;
    const text = (money?: number) => (isUnread ? UNKNOWN_SUM : balanceText(money));
    return [
      { title: t('accountOpening'), value: text(opening) },
      { title: t('moneyIn'), value: text(moneyIn) },
      { title: t('moneyOut'), value: text(out) },
      { title: t('accountClosing'), value: text(closing) },
    ];
  }
}
