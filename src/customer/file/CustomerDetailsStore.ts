/*
 * Holds what a customer's page shows and keeps it current while the page is open. load() waits for
 * the record and the view settings, while points, money and counts are read behind the page and
 * fill in when they come. addObs() ties the same reads to events, and the function it returns both
 * ends the listening and sets isLeft, which mutes the background reads. The getters turn the raw
 * answers into tabs, sums and lines of text, and have to work before an answer has arrived.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { known } from '../../components/list/ListBaseStore';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { discountTag } from '../../core/texts/discountText';
import { figureText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { CustomerApiSvc } from '../CustomerApiSvc';
import type { CustomerFigures } from '../CustomerFigures';
import { customerMoney } from '../customerMoney';
import type { FamilyMember } from '../family/FamilyMember';
import { type CustomerCounts, type CustomerFile, CustomerFileSvc } from './CustomerFileSvc';
import {
  type CustomerViewConfig,
  getBirthdayStr,
  isBuiltInProperty,
  shownProperties,
} from './customerProperties';

/**
 * The keys of the tabs. The page picks its view by them and not by position, since the position
 * depends on the user's rights.
 */
export const CustomerQueryType = {
  basic: 'basic',
  custPortrait: 'custPortrait',
  statement: 'statement',
} as const;

export const CustomerHeaderSumItemType = {
  score: 'score',
  balance: 'balance',
  coupons: 'coupons',
  timesCard: 'timesCard',
} as const;

const NEVER = '--';

/** Which part of a customer's page the device begins with. */
export const opensStatistics = () =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.CUSTOMER_DETAIL_ENTRY) === '1';

/** One customer, as his page shows him. */
export class CustomerDetailsStore {
  /**
   * Undefined until the first record has come; the page shows its tabs only after that.
   */
  custItem?: CustomerFile = undefined;
  /** His points and money in this shop. */
  custBSItem?: CustomerFigures = undefined;
  custStatSalesItem?: CustomerCounts = undefined;
  uiConfig?: CustomerViewConfig = undefined;
  latestFollowUpDate = '';
  familyList: FamilyMember[] = [];
  /**
   * An index into queryTabItems, whose length depends on rights: index 1 is the portrait for one
   * user and may be the statement for another.
   */
  activeQueryTabIdx = 0;

  /**
   * Whether the page has been left. Only the background reads look at it, so it isn't observable.
   */
  private isLeft = false;
  private readonly records = new NewestRequest();
  private readonly balances = new NewestRequest();
  private readonly counts = new NewestRequest();

  constructor(readonly custId: number) {
    // The answers are held by reference: they have to be replaced whole, as a change inside one of
    // them would not redraw the page.
    makeAutoObservable<CustomerDetailsStore, 'isLeft' | 'behind'>(this, {
      isLeft: false,
      behind: false,
      custItem: observableRef,
      custBSItem: observableRef,
      custStatSalesItem: observableRef,
      uiConfig: observableRef,
      familyList: observableRef,
      loadCutDetails: false,
      addObs: false,
    });
    // Who may see no statistics begins with the record.
    if (opensStatistics()) {
      const index = this.queryTabItems.findIndex(
        ({ key }) => key === CustomerQueryType.custPortrait,
      );
      // findIndex gives -1 when the portrait tab isn't offered, and Math.max turns that into 0,
      // the basic tab. With the right it is 1.
      this.activeQueryTabIdx = Math.max(index, 0);
    }
  }

  /** Reads behind his page, and later what fails. Whoever has left it asks no more: he may have been deleted. */
  private behind(read: () => Promise<unknown>) {
    // The flag is looked at when the read runs, not when it is asked for, so a repeat that comes
    // after the page was left ends without a request.
    const readOpen = async () => {
      if (!this.isLeft) await read();
    };
    // Gives a function and starts nothing, so the result can be kept in a field and handed out as
    // a listener.
    return () => loadInBackground(readOpen);
  }

  /**
   * The figures are started but not awaited, so the page needn't wait for them. A record that
   * can't be read makes load() itself fail, and the caller can show that.
   */
  async load() {
    this.loadCustExtraInfo();
    await Promise.all([this.loadCutDetails(), this.loadUIConfig()]);
  }

  /**
   * Not wrapped in `behind`, so that load() gets the failure; addObs wraps it for the events.
   */
  loadCutDetails = () =>
    this.records.apply(CustomerFileSvc.load(this.custId), (file) => {
      this.custItem = file;
    });

  /**
   * The shop is looked up at the time of the call, so a later refresh asks for the shop chosen by
   * then. An answer without data leaves the former figures in place.
   */
  readBalance = () => {
    const party = { traderKind: 2, traderCap: 2, traderId: this.custId };
    const { shopId } = stores.commonStore;
    const asked = CustomerApiSvc.fetchScoreAndBalance({ ...party, shopId, showGiftBalance: true });
    return this.balances.apply(asked, ({ data }) => {
      if (data) this.custBSItem = data;
    });
  };

  private readonly readCounts = () =>
    this.counts.apply(CustomerFileSvc.loadCounts(this.custId), (counts) => {
      if (counts) this.custStatSalesItem = counts;
    });

  /**
   * `behind` takes the function as it is at construction, so the read has to be declared above the
   * field that wraps it; the other way round it would get undefined.
   */
  loadCustScoreAndBalance = this.behind(this.readBalance);

  loadCustCouponsAndTimesCard = this.behind(this.readCounts);

  loadCustExtraInfo = () => {
    this.loadCustScoreAndBalance();
    this.loadCustCouponsAndTimesCard();
  };

  private readView = async () =>
    this.setView(await CustomerFileSvc.loadView(stores.commonStore.unitId as number));

  loadUIConfig = this.behind(this.readView);

  /**
   * What follows an await no longer runs inside a MobX action, so the reading hands its answer to
   * a method of its own, which is one. setFollowUp and setFamily are there for the same reason.
   */
  private setView(view: CustomerViewConfig) {
    this.uiConfig = view;
  }

  /** Reloads what others change, until the function that it gives is called. */
  addObs() {
    // The same store can be listened to again after a stop, as when React runs an effect twice.
    // Left at true, the flag would keep the background reads silent.
    this.isLeft = false;
    const record = this.behind(this.loadCutDetails);
    // Somebody else's record may have become part of his.
    const all = () => {
      record();
      this.loadCustExtraInfo();
    };
    // Kept as a list because EventBus.off needs the very functions that were given to EventBus.on.
    const listeners: [string, () => unknown][] = [
      [EventTypes.SYNC_CUSTOMER, all],
      [EventTypes.SYNC_SVIP_RANK_LIST, record],
      [EventTypes.SAVE_LABEL_CUSTOMER, record],
      [EventTypes.CHANGE_VIP_BIND, all],
      [EventTypes.SCORE_BALANCE_REFRESH, this.loadCustScoreAndBalance],
      [EventTypes.COUPONS_TIMECARDS_REFRESH, this.loadCustCouponsAndTimesCard],
      [EventTypes.CUSTOMER_PROPS_UI_CHANGES, this.loadUIConfig],
    ];
    for (const [event, listener] of listeners) EventBus.on(event, listener);
    // Moved money changes his figures and counts but not his record, so the record isn't read
    // here.
    const stop = onMoneyMoved(this.loadCustExtraInfo);
    return () => {
      this.isLeft = true;
      stop();
      for (const [event, listener] of listeners) EventBus.off(event, listener);
    };
  }

  /**
   * The basic tab needs no right and comes first, so index 0 is there for every user.
   */
  get queryTabItems() {
    const { statistical, balanceNote } = Features.customer;
    const tab = (key: string, title: TextKey) => ({ key, item: { title: t(title) } });
    const may = (right: string) => PermissionSvc.hasPermission(right);
    return [
      tab(CustomerQueryType.basic, 'customerInfo'),
      ...(may(statistical) ? [tab(CustomerQueryType.custPortrait, 'customerProfile')] : []),
      ...(may(balanceNote) ? [tab(CustomerQueryType.statement, 'balanceNote')] : []),
    ];
  }

  get activeQueryTab() {
    return this.queryTabItems[this.activeQueryTabIdx]?.key;
  }

  updateQueryType(index: number) {
    this.activeQueryTabIdx = index;
  }

  /**
   * Without the right the hidden text is given even before the record has come; with it, a missing
   * number is an empty text.
   */
  get mobile(): string {
    return PermissionSvc.hasPermission(Features.customer.checkPhone)
      ? (this.custItem?.userCust.mobile ?? '')
      : HIDDEN;
  }

  /**
   * A negative gift balance counts as well: -5 is money used beyond the gift, and the tests expect
   * a line for it.
   */
  get hasBalanceTips() {
    const gift = this.custBSItem?.giftBalance ?? '';
    return stores.commonStore.keepsDebtApart || (NumberUtl.isNumber(gift) && Number(gift) !== 0);
  }

  /** Members are told their points, and others once they have any: the till takes them as payment. */
  get hasPoints() {
    // vipFlag is compared as a number. For somebody who is no member a score of 0 or none hides
    // the points, while 120 shows them once the figures are read.
    const isMember = Number(this.custItem?.userCust.vipFlag) === 1;
    return stores.commonStore.useScore && (isMember || Boolean(Number(this.custBSItem?.score)));
  }

  /** What stands between him and the shop, and what else he has there. */
  get money() {
    // Before the figures have come customerMoney gets an empty object, and still has to give a
    // first entry, because sumBarItems reads its title.
    return customerMoney(this.custBSItem ?? {});
  }

  get sumBarItems() {
    const { custBSItem, custStatSalesItem } = this;
    const [own] = this.money;
    const { score, balance, coupons, timesCard } = CustomerHeaderSumItemType;
    // `known` gets the whole answer beside the figure, since a missing figure alone doesn't tell
    // whether the answer has come. Items without `hide` stay in the list.
    return [
      {
        key: score,
        value: figureText(known(custBSItem, custBSItem?.score)),
        hide: !this.hasPoints,
      },
      {
        key: balance,
        title: own.title,
        value: known(custBSItem, own.value),
      },
      { key: coupons, value: known(custStatSalesItem, custStatSalesItem?.couponsNum) },
      {
        key: timesCard,
        value: known(custStatSalesItem, custStatSalesItem?.timesCardReceiveNum),
        hide: !stores.commonStore.hasTimesCards,
      },
    ].filter(({ hide }) => !hide);
  }

  /**
   * The dashes stand both for no purchase and for counts that haven't been read yet.
   */
  get lastPurchase() {
    return DateUtl.dateText(this.custStatSalesItem?.lastDate) || NEVER;
  }

  /** Everything about him that is no figure: first what everybody has, then what the shop notes. */
  get basicInfo(): { title: string; val: string }[] {
    const { userCust, extProps = [] } = this.custItem ?? {};
    if (!userCust) return [];
    const { vxCaption = {}, discount, vipFlag, rank: level } = userCust;
    // A level is shown for members and for others who have one. A missing value becomes NaN, which
    // counts as no.
    const hasLevel = Number(vipFlag) || Number(level);
    const rank = hasLevel ? [{ title: t('vipRank'), val: vxCaption.rank ?? '' }] : [];
    const own = new Map(extProps.map(({ propName, propVal }) => [propName, propVal]));
    const properties = shownProperties(this.uiConfig).map(({ key, name, unitName }) => {
      // A size that nobody took is 0.
      const value = isBuiltInProperty(key) ? userCust[key] || '' : (own.get(key) ?? '');
      // An empty value gets no unit, or a bare "cm" would stand there; 168 with "cm" becomes
      // "168cm".
      return { title: name, val: value === '' ? '' : `${value}${unitName}` };
    });
    // Lines without a value stay in the list with an empty text. A discount of 0.85 reads "85%",
    // and 0 or none is left empty.
    return [
      ...rank,
      { title: t('birthday'), val: getBirthdayStr(userCust) },
      { title: t('discount'), val: Number(discount) ? discountTag(Number(discount)) : '' },
      { title: t('priceType'), val: vxCaption.priceType ?? '' },
      { title: t('ownStaff'), val: vxCaption.staffId ?? '' },
      { title: t('referrer'), val: vxCaption.referrerId ?? '' },
      ...properties,
    ];
  }

  private readLatestFollowUp = async () => {
    const { data } = await CustomerApiSvc.getLatestFollowUp({ jsonParam: { custId: this.custId } });
    this.setFollowUp(data?.val ?? '');
  };

  /**
   * Neither load() nor addObs() asks for the follow-up or the family; whoever shows them has to
   * call these.
   */
  loadLatestFollowUp = this.behind(this.readLatestFollowUp);

  private setFollowUp(day: string) {
    this.latestFollowUpDate = day;
  }

  private readFamilyList = async () => {
    // The newest come first, and the id settles the order of those created at the same time.
    const order = { wrapper: true, flag: 1, orderBy: 'createdDate desc,id desc' };
    const { data } = await CustomerApiSvc.getFamilyList({
      jsonParam: { custId: this.custId, ...order },
    });
    this.setFamily(data?.rows ?? []);
  };

  loadFamilyList = this.behind(this.readFamilyList);

  private setFamily(rows: FamilyMember[]) {
    this.familyList = rows;
  }
}
