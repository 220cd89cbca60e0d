import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type LunarDate, lunarCalendar } from '../../components/picker/lunarCalendar';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { UploadSvc } from '../../net/UploadSvc';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { RecordForm } from '../care/RecordForm';
import { CustomerFileSvc } from '../file/CustomerFileSvc';
import {
  type CustomerProperty,
  type CustomerViewConfig,
  getBirthdayStr,
  isBuiltInProperty,
  lunarDateText,
  shownProperties,
} from '../file/customerProperties';
import { likelyBirthday } from '../likelyBirthday';
import { genderText } from '../page/CustomerPageConfig';
import type { FamilyListStore, FamilyMember } from './FamilyMember';

const GENDERS = [1, 2];

/** Somebody from a customer's family who is added or changed. */
export class FamilyMemberStore {
  readonly form = new RecordForm<FamilyMember>();
  /** What wasn't loaded can't be saved. */
  isReady: boolean;
  allPropsData: CustomerProperty[] = [];
  /** The picture that was chosen last, on this device. */
  private picture = '';
  private readonly saveKey = new SaveKey(() => `family of ${this.list.custId}`);

  constructor(
    private readonly list: FamilyListStore,
    readonly id?: number,
  ) {
    this.isReady = !id;
    makeAutoObservable<FamilyMemberStore, 'saveKey' | 'list'>(this, {
      form: false,
      saveKey: false,
      list: false,
      allPropsData: observableRef,
    });
  }

  /** The rows of the shop's own form may come later. */
  async load() {
    this.loadUIConfig();
    if (this.id) await this.getFamilyInfo();
  }

  private async getFamilyInfo() {
    const { data } = await CustomerApiSvc.getFamilyDetail({
      jsonParam: { id: this.id, wrapper: true },
    });
    runInAction(() => {
      this.form.load(data as FamilyMember);
      this.isReady = true;
    });
  }

  private loadUIConfig() {
    return loadInBackground(async () =>
      this.show(await CustomerFileSvc.loadView(stores.commonStore.unitId as number)),
    );
  }

  private show(view: CustomerViewConfig) {
    this.allPropsData = shownProperties(view);
  }

  get genderOptions() {
    return GENDERS.map(genderText);
  }

  get gender() {
    return genderText(this.form.record.gender);
  }

  get portrait() {
    return this.picture || this.form.record.vxCaption?.avatar;
  }

  get birthday() {
    const text = getBirthdayStr(this.form.record);
    return text === '-' ? '' : text;
  }

  /** The day with which the picker opens. */
  get birthDate() {
    const { birthLunarFlag, birthMd, birthday } = this.form.record;
    if (Number(birthLunarFlag) !== 1 || !birthMd)
      return birthday ? new Date(`${DateUtl.dateStr(birthday)}T00:00:00`) : likelyBirthday();
    const [year, month, day] = birthMd.split('-').map(Number);
    return lunarCalendar.toSolar([year, month, day]);
  }

  chooseGender(index: number) {
    this.form.change({ gender: GENDERS[index] });
  }

  /** Only the birthday of the chosen calendar counts. */
  updateBirthday(solarDate?: Date, lunarDate?: LunarDate) {
    if (!solarDate) return;
    this.form.change(
      lunarDate
        ? { birthLunarFlag: 1, birthMd: lunarDateText(lunarDate), birthday: undefined }
        : { birthLunarFlag: 0, birthday: DateUtl.dateStr(solarDate), birthMd: undefined },
    );
  }

  propertyValue({ key }: CustomerProperty) {
    const { record } = this.form;
    if (isBuiltInProperty(key)) return record[key];
    return record.extProps?.find(({ propName }) => propName === key)?.propVal;
  }

  /** What the shop doesn't show stays as it is. */
  updateProperty({ key }: CustomerProperty, value: number | string) {
    if (isBuiltInProperty(key)) {
      this.form.change({ [key]: value });
      return;
    }
    if (String(this.propertyValue({ key } as CustomerProperty) ?? '') === value) return;
    const others = (this.form.record.extProps ?? []).filter(({ propName }) => propName !== key);
    this.form.change({ extProps: [...others, { propName: key, propVal: String(value) }] });
  }

  async onImageChange(path: string) {
    const avatar = await UploadSvc.uploadPicture(path);
    if (!avatar) throw new Error(t('photoUploadFailed'));
    runInAction(() => {
      this.form.change({ avatar });
      this.picture = path;
    });
  }

  get fault() {
    return String(this.form.record.name ?? '').trim() ? undefined : t('pleaseInputName');
  }

  async submit() {
    const id = await this.list.save({ ...this.form.changes, id: this.id }, this.saveKey);
    this.form.finish();
    EventBus.emit(EventTypes.SYNC_FAMILY_MEMBER, { id });
  }
}
