import { makeAutoObservable } from 'mobx';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import { RecordForm } from '../care/RecordForm';
import { FOLLOW_UP_WAYS, type FollowUp, type FollowUpListStore } from './FollowUpListStore';

/** Whoever writes it down has usually talked with the customer himself. */
function ownFollowUp(): Partial<FollowUp> {
  const { userId, userName } = stores.userStore.user ?? {};
  return userId ? { staffId: Number(userId), vxCaption: { staffId: userName } } : {};
}

const NO_VIDEO = { videoId: '', videoUrl: '', coverUrl: '' };

/** What somebody writes down of a talk with a customer, with photos. */
export class FollowUpEditStore {
  readonly form: RecordForm<FollowUp>;
  readonly images = new GoodsPictures();
  private readonly saveKey = new SaveKey(() => `follow-up of ${this.list.custId}`);

  constructor(
    private readonly list: FollowUpListStore,
    private readonly followUp?: FollowUp,
  ) {
    this.form = new RecordForm(followUp ?? ownFollowUp());
    const { docIds = '', vxDocCaptions } = followUp ?? {};
    this.images.load({
      docId: docIds,
      vxDocCaptions: { docId: vxDocCaptions?.docIds },
      ...NO_VIDEO,
    });
    makeAutoObservable<FollowUpEditStore, 'saveKey' | 'list' | 'followUp'>(this, {
      form: false,
      images: false,
      saveKey: false,
      list: false,
      followUp: false,
    });
  }

  get way() {
    const way = FOLLOW_UP_WAYS[Number(this.form.record.type) - 1];
    return way ? t(way) : '';
  }

  get staffName() {
    return this.form.record.vxCaption?.staffId ?? '';
  }

  get hasChanges() {
    return this.form.hasChanges || this.images.docHasChanged;
  }

  chooseWay(index: number) {
    this.form.change({ type: index + 1 });
  }

  chooseStaff(staffId: number, name: string) {
    const { vxCaption } = this.form.record;
    this.form.change({ staffId, vxCaption: { ...vxCaption, staffId: name } });
  }

  get fault() {
    const { type, staffId } = this.form.record;
    if (!type) return t('pleaseSelFollowUpWay');
    return staffId ? undefined : t('pleaseSelFollowUpStaff');
  }

  async submit() {
    this.form.change({ docIds: this.images.form.docId });
    const { record, changes } = this.form;
    const { vxCaption: _names, ...sent } = this.followUp ? changes : record;
    await this.list.save({ ...sent, id: this.followUp?.id }, this.saveKey);
    this.form.finish();
    this.images.markSaved();
  }
}
