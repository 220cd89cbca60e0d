import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import type { AuthShop } from '../ChainAuthShopSelectListStore';
import { isStaffPhone } from '../isStaffPhone';
import { type AuthorizedStaff, AuthType } from '../StaffAuthStore';
import { type BindResult, staffApi } from '../staffApi';

const COUNT_SECONDS = 60;

interface Person {
  id?: number;
  name: string;
}

/** Somebody who is allowed to log in: with which account, and in which shops. */
export class StaffAuthForm {
  chainSelectedShop?: AuthShop = undefined;
  staff?: Person = undefined;
  phone = '';
  code = '';
  /** An issued account that nobody has any more. */
  account = '';
  authShops: AuthShop[] = [];
  /** Until another code may be asked for. */
  secondsLeft?: number = undefined;
  /** Where the code is, if it wasn't sent to the phone. */
  codeNote?: string = undefined;

  private timer?: ReturnType<typeof setInterval>;

  constructor(
    readonly isSpecial: boolean,
    /** A special authorisation whose shops are changed. */
    readonly edited?: AuthorizedStaff,
  ) {
    if (edited) {
      this.staff = { id: edited.id, name: edited.userName };
      this.phone = edited.code ?? '';
    }
    makeAutoObservable<StaffAuthForm, 'timer'>(
      this,
      { isSpecial: false, edited: false, timer: false, authShops: observableRef },
      { autoBind: true },
    );
  }

  get isOfChain() {
    return !this.edited && stores.staffAuthStore.authMode === AuthType.AuthTypeForAssign;
  }

  get hasPhone() {
    return !stores.commonStore.enableAuthWithoutMobile;
  }

  /** Everything else hangs on the shop of the chain. */
  get lacksShop() {
    return this.isOfChain && !this.chainSelectedShop;
  }

  get sendCodeText() {
    if (this.secondsLeft === undefined) return t('sendVerificationCode');
    return t('resendAfter', { seconds: this.secondsLeft });
  }

  chooseChainShop(shop: AuthShop) {
    this.stopCounting();
    Object.assign(this, { staff: undefined, phone: '', code: '', account: '', authShops: [] });
    this.chainSelectedShop = shop;
  }

  /** Gives the text key of what is wrong with his number. */
  chooseStaff({ id, name, mobile }: StaffItem): TextKey | undefined {
    this.staff = { id, name };
    const isUsable = isStaffPhone(mobile ?? '');
    this.setPhone(isUsable ? Validators.getRealPhone(mobile) : '');
    return mobile && !isUsable ? 'inputRightPhone' : undefined;
  }

  typePhone(text: string): TextKey | undefined {
    if (!isStaffPhone(text)) return 'inputLegalPhoneNum';
    this.setPhone(Validators.getRealPhone(text));
  }

  /** A code that another number got proves nothing: this one can have its own at once. */
  private setPhone(phone: string) {
    if (phone === this.phone) return;
    this.stopCounting();
    this.phone = phone;
    this.code = '';
  }

  setCode(code: string) {
    this.code = code;
  }

  setAccount(account: string) {
    this.account = account;
  }

  setShops(shops: AuthShop[]) {
    this.authShops = shops;
  }

  async loadSpecialAuthShops() {
    if (!this.edited) return;
    const { mobile = '', id } = this.edited;
    const { data } = await stores.staffAuthStore.loadSpecialAuthStaff(mobile, id);
    runInAction(() => {
      this.authShops = data?.shopList ?? [];
    });
  }

  /** Asks for a code, unless one is under way. A failure frees the button at once. */
  async sendCode() {
    if (this.secondsLeft !== undefined) return false;
    this.secondsLeft = COUNT_SECONDS;
    const timer = setInterval(this.tick, 1000);
    this.timer = timer;
    try {
      const { data } = await staffApi.sendPhoneVerificationCode({ phone: this.phone });
      runInAction(() => {
        this.codeNote = data?.note;
      });
      return this.timer === timer;
    } catch (error) {
      if (this.timer !== timer) return false;
      this.stopCounting();
      throw error;
    }
  }

  stopCounting() {
    clearInterval(this.timer);
    this.timer = undefined;
    this.secondsLeft = undefined;
  }

  /** The text key of what is missing. */
  get fault(): TextKey | undefined {
    if (!this.staff) return 'chooseStaff';
    if (this.hasPhone) {
      if (!this.phone) return 'inputMobile';
      if (!this.code) return 'inputVerificationCode';
      if (!NumberUtl.isNumber(this.code)) return 'smsCodeMustBeNumber';
    }
    return this.isSpecial && !this.authShops.length ? 'selAuthShop' : undefined;
  }

  async bind(): Promise<BindResult> {
    const proof = this.hasPhone ? { authPhone: this.phone, verifyCode: this.code } : {};
    const form = { staffId: this.staff?.id, ...proof };
    const { data } = this.isSpecial ? await this.bindSpecial(form) : await this.bindHere(form);
    return data ?? {};
  }

  private bindSpecial(form: object) {
    const shopIds = this.authShops.map(({ id, unitId }) => ({ id, unitId }));
    const known = this.edited?.code ? { authPhone: this.edited.code } : {};
    return staffApi.saveSpecialAuthStaff({ jsonParam: { ...form, ...known, shopIds } });
  }

  private bindHere(form: object) {
    const { id: shopId, unitId } = this.chainSelectedShop ?? {};
    return staffApi.confirmAuthorization({
      jsonParam: {
        ...form,
        ...(this.account && { account: this.account }),
        ...(unitId && { unitId }),
        ...(shopId && { shopId }),
      },
    });
  }

  private tick() {
    if (!this.secondsLeft) this.stopCounting();
    else this.secondsLeft -= 1;
  }
}
