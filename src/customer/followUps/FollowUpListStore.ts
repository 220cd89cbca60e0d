import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';
import type { TextKey } from '../../core/texts/i18n';
import { CareListStore } from '../care/CareListStore';
import { type CareRecord, careRecords } from '../care/careRecords';

/** That somebody of the shop spoke with a customer. */
export interface FollowUp extends CareRecord {
  /** Which of the ways below, from 1. */
  type?: number;
  staffId?: number;
  content?: string;
  /** The documents of the photos, separated by commas. */
  docIds?: string;
  createdDate?: string;
  vxCaption?: { staffId?: string };
  vxDocCaptions?: { docIds?: PictureVariants };
}

export const FOLLOW_UP_WAYS: TextKey[] = [
  'wayPhone',
  'wayMessenger',
  'waySms',
  'wayVisit',
  'wayOther',
];

const api = careRecords<FollowUp>({
  list: 'vx-mdm-listFollowUp',
  save: 'vx-mdm-saveFollowUp',
  remove: 'vx-mdm-deleteFollowUp',
});

export class FollowUpListStore extends CareListStore<FollowUp> {
  constructor(custId: number) {
    super(api, custId);
  }
}
