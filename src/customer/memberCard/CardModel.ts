import { makeAutoObservable } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import type { CardSetting, CardTemplate } from '../card/memberCardApi';

const pictureOf = (template: CardTemplate, field: 'docId' | 'modelDocId' | 'logoDocId') =>
  template.vxDocCaptions?.[field]?.[0]?.org?.[0] ??
  getUrlFromAllByHeight.originDocURL(template[field] ?? '');

/** A background that is offered for cards. */
export class CardModel implements CardTemplate {
  id?: number;
  unitId?: number;
  docId?: string;
  vxDocCaptions?: CardTemplate['vxDocCaptions'];

  constructor(template: CardTemplate = {}) {
    Object.assign(this, template);
  }

  get bg() {
    return { uri: pictureOf(this, 'docId') };
  }

  get isBuiltInTemplate() {
    return this.unitId === 0;
  }
}

/** The shop's card while it is shown and edited. */
export class DefaultCardModel implements CardTemplate {
  id?: number = undefined;
  ver?: number = undefined;
  modelId?: number = undefined;
  modelDocId?: string = undefined;
  logoDocId?: string = undefined;
  shopName?: string = undefined;
  appId?: string = undefined;
  subMchAuditFlag?: number = undefined;
  wxAuditFlag?: number = undefined;
  setting?: CardSetting = undefined;
  vxDocCaptions?: CardTemplate['vxDocCaptions'] = undefined;
  /** Picked on the device, and not on the server yet. */
  localLogoFile?: string = undefined;
  lModelDocId?: string = undefined;

  constructor(template: CardTemplate = {}) {
    makeAutoObservable(this);
    this.change(template);
  }

  change(fields: Partial<DefaultCardModel> | CardTemplate) {
    Object.assign(this, fields);
  }

  /** What a card can say, as the server keeps it. */
  get record() {
    const { id, ver, modelId, modelDocId, logoDocId, shopName, appId, setting } = this;
    return { id, ver, modelId, modelDocId, logoDocId, shopName, appId, setting };
  }

  copy() {
    const { vxDocCaptions, subMchAuditFlag, wxAuditFlag, localLogoFile, lModelDocId } = this;
    const copied = new DefaultCardModel({ ...this.record, subMchAuditFlag, wxAuditFlag });
    copied.change({ vxDocCaptions: { ...vxDocCaptions }, localLogoFile, lModelDocId });
    return copied;
  }

  /** The same card on another background. */
  on({ id, docId, vxDocCaptions }: CardModel) {
    const changed = this.copy();
    const captions = { ...changed.vxDocCaptions, modelDocId: vxDocCaptions?.docId };
    changed.change({ modelId: id, modelDocId: docId, vxDocCaptions: captions });
    changed.lModelDocId = undefined;
    return changed;
  }

  get background() {
    return this.lModelDocId || pictureOf(this, 'modelDocId');
  }

  get hasLogo() {
    return Boolean(this.localLogoFile || this.logoDocId || this.shopLogo.uri);
  }

  get shopLogo() {
    return { uri: this.localLogoFile || pictureOf(this, 'logoDocId') };
  }
}
