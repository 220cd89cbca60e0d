import { CareListStore } from '../care/CareListStore';
import { type CareRecord, careRecords } from '../care/careRecords';
import type { BodySizes } from '../file/customerProperties';

/** Somebody from a customer's family. */
export interface FamilyMember extends CareRecord, BodySizes {
  name?: string;
  relation?: string;
  /** The document of his picture. */
  avatar?: string;
  /** 1 is male, 2 is female. */
  gender?: number;
  birthLunarFlag?: number;
  /** The solar birthday. */
  birthday?: string;
  /** Year, month and day of the lunar one. */
  birthMd?: string;
  /** What the shop notes of its customers besides. */
  extProps?: { propName: string; propVal: string }[];
  rem?: string;
  vxCaption?: { avatar?: string; gender?: string };
}

const api = careRecords<FamilyMember>({
  list: 'vx-mdm-getFamilyList',
  save: 'vx-mdm-saveFamilyInfo',
  remove: 'vx-mdm-deleteFamilyInfo',
  detail: 'vx-mdm-getFamilyDetail',
});

export class FamilyListStore extends CareListStore<FamilyMember> {
  constructor(custId: number) {
    super(api, custId);
  }
}
