import { makeAutoObservable, runInAction } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { storedHomeNumber } from '../../core/texts/homeNumber';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { searchable } from '../../core/texts/searchable';
import { CustomerQuery } from '../../db/CustomerQuery';
import { DbSyncCore } from '../../db/DbSyncCore';
import { ProviderQuery } from '../../db/ProviderQuery';
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import type { ContactItem } from '../../staff/contacts/contactSections';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { formatPhone } from '../page/formatters';
import { TargetType } from '../TargetType';

type Send = (person: { name: string; phone: string }, hashKey: string) => Promise<unknown>;

const CAPABILITY = 2;

const SENDS: Record<TargetType, Send> = {
  [TargetType.customer]: ({ name, phone }, hashKey) => {
    const { shopId } = stores.commonStore;
    const userCust = { userName: name, mobile: phone, shopId, capability: CAPABILITY };
    return CustomerApiSvc.saveCustomer({ jsonParam: { userCust, hashKey } });
  },
  [TargetType.supplier]: ({ name, phone }, hashKey) => {
    const org = { name, telephone: phone, addrId: '', parentId: '0', organType: '1' };
    const { shopId } = stores.commonStore;
    return CustomerApiSvc.saveSupplier({
      jsonParam: { org: { ...org, capability: CAPABILITY }, 2: { typeId: '0', shopId }, hashKey },
    });
  },
};

/** People are told apart by their number; who has none, by his name. */
const identityOf = (name: string, phone: string) =>
  phone ? storedHomeNumber(phone) : searchable(name.trim());

/** Makes customers or suppliers of people in the phone's address book, each of them once. */
export class AddressBookImportStore {
  chosen: ContactItem[] = [];
  /** How many of the chosen ones have been tried. */
  tried?: number;
  private readonly known = new Set<string>();
  /** Who got no answer is tried again under the same key. */
  private readonly keys = new Map<string, SaveKey>();

  constructor(readonly targetType: TargetType) {
    makeAutoObservable<AddressBookImportStore, 'keys'>(this, { keys: false });
  }

  /** A colleague may have added somebody just now; what the device doesn't know the server refuses. */
  async loadKnown() {
    await this.sync();
    const people =
      this.targetType === TargetType.customer
        ? (await CustomerQuery.getCustomerItems('', undefined, 0, true)).map(
            ({ userName, mobile }) => identityOf(userName, mobile),
          )
        : (await ProviderQuery.getProviderItems('', undefined, 0, true)).map(
            ({ name, telephone }) => identityOf(name, telephone),
          );
    runInAction(() => {
      for (const person of people) this.known.add(person);
    });
  }

  isKnown({ title, phone }: ContactItem) {
    return this.known.has(identityOf(title, phone));
  }

  choose(chosen: ContactItem[]) {
    this.chosen = chosen;
  }

  /** Who wasn't taken over stays chosen; `reasons` has a line for each who was refused. */
  async takeOver() {
    const reasons: string[] = [];
    let taken = 0;
    const people = this.chosen;
    const isSameSession = captureSession();
    for (const [index, person] of people.entries()) {
      // Whoever is logged in by now has other customers.
      if (!isSameSession()) break;
      runInAction(() => {
        this.tried = index;
      });
      try {
        // Two entries of the address book can be one person.
        if (this.isKnown(person)) throw new Error(t('contactIsKnown'));
        await this.save(person);
        taken += 1;
        runInAction(() => this.known.add(identityOf(person.title, person.phone)));
      } catch (error) {
        reasons.push(captioned(person.title || person.phone, (error as Error).message));
        // The others would wait for their answers in vain, too.
        if (isUnclear(error as KZError)) break;
      }
    }
    await this.sync();
    runInAction(() => {
      this.tried = undefined;
      this.chosen = this.chosen.filter((person) => !this.isKnown(person));
    });
    return { taken, left: people.length - taken, reasons };
  }

  private async sync() {
    const table = this.targetType === TargetType.customer ? 'sc_user_cust' : 'sc_org_supp';
    await DbSyncCore.syncDataWithType(table).catch(() => undefined);
  }

  private async save({ title, phone }: ContactItem) {
    const number = formatPhone(phone);
    if ('message' in number) throw new Error(number.message);
    const name = title.trim() || phone;
    const identity = identityOf(name, phone);
    const key =
      this.keys.get(identity) ??
      new SaveKey(`contact ${this.targetType} ${identity}`, undefined, { isUnique: true });
    this.keys.set(identity, key);
    try {
      await key.save((hashKey) => SENDS[this.targetType]({ name, phone: number.value }, hashKey));
    } catch (error) {
      if (!isUnclear(error as KZError) || !(await key.lostAnswer())) throw error;
    }
  }
}
