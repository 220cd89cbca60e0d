/*
 * Holds one merchant application: the server's record in shopData, and on top of it the values
 * entered since the last save. Screens read the two merged through subMchData and write through
 * enter; which steps are done, and whether all can be handed in, is derived from both. Card photos
 * are uploaded and then read, which fills fields or sets an error key. A record has to be loaded
 * before a step can be saved, and saving moves the sent values from the entered ones into the
 * record.
 */
import dayjs from 'dayjs';
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { AppAlert } from '../../components/popup/AppAlert';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { shopNow } from '../../core/numbers/DateUtl';
import { EPayApplyStatus } from '../../core/onlinePay/ePayStates';
import { type TextKey, t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { UploadSvc } from '../../net/UploadSvc';
import { type MerchantRecord, merchantApi, type SubMchData } from './merchantApi';

/** The photos, by the field that keeps each. */
export const AuthImageType = {
  IDCARD_PEOPLE: 'ownerIdCardFront',
  IDCARD_EMBLEM: 'ownerIdCardBack',
  SHOP_IMG: 'shopAppearDoc',
  SHOP_INSIDE_IMG: 'shopInsideDoc',
  BANK_CARD: 'bankDocId',
} as const;

/** What can be typed, by its field. */
export const AuthInfoType = {
  NAME: 'ownerName',
  PHONE: 'ownerPhone',
  ID_CARD_NUM: 'ownerIdCard',
  VALID: 'ownerIdCardValid',
  BANK_CARD_NUM: 'bankAccountNo',
  BANK_NAME: 'bankName',
  ADDRESS: 'subMchAddress',
} as const;

/**
 * Turns a constant object into the union of its values, so that the lists above serve as types
 * too.
 */
type Values<Type> = Type[keyof Type];

/** The steps, by the bit that says whether one is done. */
export const AuthSaveType = { ID: 1, SHOP: 2, BANK: 4 } as const;
export type AuthSaveType = Values<typeof AuthSaveType>;

/**
 * Three things hang on this table: faultOf requires each field listed for a step, saveShopInfo
 * sends exactly these, and applyFlowData reopens the step when one of them changes. A field
 * missing here would never be saved.
 */
const STEP_FIELDS: Record<AuthSaveType, (keyof SubMchData)[]> = {
  [AuthSaveType.ID]: [
    'ownerName',
    'ownerIdCard',
    'ownerIdCardValid',
    'ownerIdCardFront',
    'ownerIdCardBack',
  ],
  [AuthSaveType.SHOP]: [
    'shopAppearDoc',
    'shopInsideDoc',
    'subMchAddress',
    'ownerPhone',
    'provCode',
    'areaCode',
    'cityCode',
    'addrDetail',
  ],
  [AuthSaveType.BANK]: ['bankDocId', 'bankAccountNo', 'bankName'],
};

interface Step {
  type: AuthSaveType;
  title: TextKey;
  subtitle: TextKey;
  routerName: string;
}

const STEPS: Step[] = [
  {
    type: AuthSaveType.ID,
    title: 'IDCard',
    subtitle: 'uploadIDCardFAB',
    routerName: 'EPaymentIDCardScreen',
  },
  {
    type: AuthSaveType.SHOP,
    title: 'frontAInsidePhotos',
    subtitle: 'frontAInsidePhotosTip',
    routerName: 'EPaymentShopScreen',
  },
  {
    type: AuthSaveType.BANK,
    title: 'card',
    subtitle: 'settlementBankCardPhoto',
    routerName: 'EPaymentBankScreen',
  },
];

/** Why a card can't be used as it was read. */
export const validityExpError = 'idCardExpired';
/**
 * Inside the class the bare name is this constant, a text key, while this.idError is the field
 * that holds the current error.
 */
export const idError = 'idCardUnreadable';
export const numError = 'bankCardUnreadable';

/** The last day of a period such as "2018.03.12-2038.03.12", as YYYYMMDD. */
function lastDay(period = '') {
  // The example gives "2038.03.12" as its second part and so "20380312". A text that doesn't split
  // into exactly two parts gives '', which readIdCard takes as unreadable.
  const parts = period.split('-');
  return parts.length === 2 ? parts[1].replaceAll('.', '') : '';
}

/** A shop's application to become a merchant, in three steps. */
export class EPaymentStore {
  /** As the server has it; nothing can be saved before. */
  shopData?: MerchantRecord = undefined;
  bossPhone = '';
  agreementURL = '';
  idError: typeof validityExpError | typeof idError | '' = '';
  bankError: typeof numError | '' = '';

  /** What was entered since the last save. */
  private entered: SubMchData = {};
  /**
   * Loads and the two kinds of card reading each have their own, so that one kind doesn't count as
   * newer than another.
   */
  private readonly loads = new NewestRequest();
  private readonly idReads = new NewestRequest();
  private readonly bankReads = new NewestRequest();

  /** Without an id it is the application that is open, or a new one. */
  constructor(private readonly merchantId?: number) {
    // The second type argument names the private members, which TypeScript would otherwise not
    // accept as keys here. Since entered is observed by reference alone, it has to be replaced and
    // not altered in place.
    makeAutoObservable<EPaymentStore, 'merchantId' | 'entered' | 'loads' | 'idReads' | 'bankReads'>(
      this,
      {
        merchantId: false,
        entered: observableRef,
        loads: false,
        idReads: false,
        bankReads: false,
      },
    );
  }

  get subMchData(): SubMchData {
    // Entered values come last and win over saved ones, even when they are empty. Before the first
    // load there are just the entered ones.
    return { ...this.shopData?.subMchData, ...this.entered };
  }

  /** Fields report their text also when it is the old one. */
  private get changed() {
    const saved = this.shopData?.subMchData;
    const names = Object.keys(this.entered) as (keyof SubMchData)[];
    // A missing value equals an empty one, so a field that reports '' where nothing was saved is
    // no change.
    return names.filter((name) => (this.entered[name] ?? '') !== (saved?.[name] ?? ''));
  }

  get hasChanges() {
    return this.changed.length > 0;
  }

  /** A step that was changed since it was saved has to be saved again. */
  get applyFlowData() {
    const done = this.shopData?.stepCapability ?? 0;
    return STEPS.map((step) => {
      // With a stepCapability of 5, which is 1 + 4, identity and bank are done and the shop is
      // open. If bankName is then edited, the bank step opens again until it is saved or the old
      // name is back.
      const isChanged = STEP_FIELDS[step.type].some((name) => this.changed.includes(name));
      return { ...step, isDone: (done & step.type) !== 0 && !isChanged };
    });
  }

  /** Handed in: nothing can be changed before the answer. */
  get isBeingChecked() {
    return this.shopData?.flag === EPayApplyStatus.APPLYING;
  }

  get isReady() {
    // False before the first load as well, since without a record no step bit is set.
    return this.applyFlowData.every(({ isDone }) => isDone) && !this.isBeingChecked;
  }

  get cardPeopleImageUrl() {
    return getUrlFromAllByHeight.originDocURL(this.subMchData.ownerIdCardFront);
  }

  get cardEmblemImageUrl() {
    return getUrlFromAllByHeight.originDocURL(this.subMchData.ownerIdCardBack);
  }

  /** What keeps a step from being saved. */
  faultOf(step: AuthSaveType): TextKey | undefined {
    const data = this.subMchData;
    // Comes first, so the checks of form below meet filled fields. Blanks alone count as empty.
    if (!STEP_FIELDS[step].every((name) => data[name]?.trim())) return 'checkRequire';
    const { ownerIdCard = '', ownerPhone = '', bankAccountNo = '' } = data;
    if (step === AuthSaveType.ID && !Validators.isIDCard(ownerIdCard)) return 'inputLegalIDNumber';
    if (step === AuthSaveType.SHOP && !Validators.isPhoneValid(ownerPhone)) {
      return 'inputLocalMobile';
    }
    if (step === AuthSaveType.BANK && !Validators.isPureNumber(bankAccountNo)) {
      return 'inputAllowBankAccountNo';
    }
  }

  /** What was entered and isn't saved stays. */
  fetchShopInfo() {
    // The loaded record's id goes first, so an application opened without an id keeps to the same
    // record on later loads.
    const id = this.shopData?.id ?? this.merchantId;
    return this.loads.apply(merchantApi.getMerchant({ id }), ({ data }) => {
      this.shopData = data;
    });
  }

  async fetchAgreementURL() {
    const { data } = await merchantApi.getPayAgreementUrl();
    runInAction(() => {
      this.agreementURL = data.val ?? '';
    });
  }

  setAuthValue(value: string, infoType: Values<typeof AuthInfoType>) {
    // The infoType is itself the name of the field, so it serves as the key.
    this.enter({ [infoType]: value });
  }

  enter(fields: SubMchData) {
    // A new object each time, because observers notice a new reference and not a change inside the
    // old one.
    this.entered = { ...this.entered, ...fields };
  }

  /** Cards are read as soon as their photos are there, which nobody has to wait for. */
  async uploadImage(localPath: string, imageType: Values<typeof AuthImageType>) {
    const docId = await UploadSvc.uploadFile(localPath);
    // Entered after the upload has succeeded; if that fails, the former photo stays and no reading
    // starts.
    this.enter({ [imageType]: docId });
    if (imageType === AuthImageType.BANK_CARD) this.readBankCard();
    const isIdCard =
      imageType === AuthImageType.IDCARD_PEOPLE || imageType === AuthImageType.IDCARD_EMBLEM;
    // The sides may come in either order: the first finds the other one missing, and the second
    // starts the reading. Replacing one side later reads both again.
    if (isIdCard && this.cardPeopleImageUrl && this.cardEmblemImageUrl) this.readIdCard();
  }

  async readIdCard() {
    // Cleared first, so that values from an earlier photo can't stay beside the new one. After a
    // failed reading they remain empty until typed.
    this.enter({ ownerName: '', ownerIdCard: '', ownerIdCardValid: '' });
    const photos = { frontUrl: this.cardPeopleImageUrl, backUrl: this.cardEmblemImageUrl };
    const read = () =>
      this.idReads.apply(merchantApi.identifyIDCard(photos), ({ data }) => {
        const { id, name, validDate } = data ?? {};
        // Both dates are YYYYMMDD, so comparing them as text compares them by time. On 20250610 a
        // card valid to 20250609 has expired, while one valid to 20250610 still passes.
        const valid = lastDay(validDate);
        if (!valid || !id || !name) this.idError = idError;
        else if (valid < dayjs(shopNow()).format('YYYYMMDD')) this.idError = validityExpError;
        else {
          this.idError = '';
          this.enter({ ownerName: name, ownerIdCard: id, ownerIdCardValid: valid });
        }
      });
    try {
      await withLoading(read, t('identifying'));
    } catch {
      // After an await the code no longer runs inside the method's own action, so the change needs
      // one of its own.
      runInAction(() => {
        this.idError = idError;
      });
      AppAlert.alert(t('ideFailUploadIDCAgain'));
    }
  }

  async readBankCard() {
    this.enter({ bankName: '', bankAccountNo: '' });
    const bankUrl = getUrlFromAllByHeight.originDocURL(this.subMchData.bankDocId);
    const read = () =>
      this.bankReads.apply(merchantApi.identifyBankCard({ bankUrl }), ({ data }) => {
        const { cardNo, cardBank = '' } = data ?? {};
        // A number is enough for success. "Harbour Bank(debit)" gives the name "Harbour Bank",
        // while a text without a bracket gives '' and leaves the name to be typed.
        this.bankError = cardNo ? '' : numError;
        // The name of the bank stands before the kind of card, in brackets.
        const bankName = cardBank.includes('(') ? cardBank.split('(')[0] : '';
        if (cardNo) this.enter({ bankAccountNo: cardNo, bankName });
      });
    try {
      await withLoading(read, t('identifying'));
    } catch {
      runInAction(() => {
        this.bankError = numError;
      });
      AppAlert.alert(t('ideFailUploadBCAgain'));
    }
  }

  /** Saves one step, and learns what is done by now. */
  async saveShopInfo(step: AuthSaveType) {
    // Without a record there is no base to which the saved step could be added.
    if (!this.shopData) throw new Error(t('listFailed'));
    // Taken before the request, so that what is typed while it runs can be told from what was
    // sent.
    const sent = Object.fromEntries(STEP_FIELDS[step].map((name) => [name, this.subMchData[name]]));
    await merchantApi.saveMerchant({ id: this.shopData.id ?? '', jsonParam: sent });
    runInAction(() => {
      // The step's bit is added with |, so saving the shop (2) after identity (1) gives 3 and
      // keeps the earlier step.
      const { subMchData, stepCapability = 0 } = this.shopData ?? {};
      this.shopData = {
        ...this.shopData,
        subMchData: { ...subMchData, ...sent },
        stepCapability: stepCapability | step,
      };
      // Drops just the entries that equal what was sent. Fields of other steps, and a field edited
      // again during the save, differ and stay entered.
      const isLeft = ([name, value]: [string, string]) => sent[name] !== value;
      this.entered = Object.fromEntries(Object.entries(this.entered).filter(isLeft));
    });
    // The record is already up to date locally; this load replaces it with the server's own view.
    await loadInBackground(() => this.fetchShopInfo());
  }

  async requestSMS() {
    // Goes before submitEPayment, which needs the code from the message. The phone number in the
    // answer is kept for display.
    const { data } = await merchantApi.requestSMS({ id: this.shopData?.id });
    runInAction(() => {
      this.bossPhone = data.bossPhone;
    });
  }

  /**
   * Sends the saved record by its id, not the entered values, and leaves shopData as it is; a
   * failure is for the caller to handle.
   */
  submitEPayment(verifyCode: string) {
    return merchantApi.submitMerchant({ id: this.shopData?.id, verifyCode });
  }
}
