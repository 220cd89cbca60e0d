import type { Json } from '../../core/Json';
import { CareListStore } from '../care/CareListStore';
import { type CareRecord, careRecords } from '../care/careRecords';

/** Somebody from a customer's family. */
export interface FamilyMember extends CareRecord {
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
  vxCaption?: { avatar?: string; gender?: string };
  /** The sizes. */
  [field: string]: Json;
}

const api = careRecords<FamilyMember>({
  list: 'vx-mdm-getFamilyList',
  save: 'vx-mdm-saveFamilyInfo',
  remove: 'vx-mdm-deleteFamilyInfo',
});

export class FamilyListStore extends CareListStore<FamilyMember> {
  constructor(custId: number) {
    super(api, custId);
  }
}
