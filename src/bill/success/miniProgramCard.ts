/*
 * Builds the data of a chat card from a sale and the logged-in user, whose codes go into the path
 * beside the sale's id; nothing is sent here.
 */
import { AppConfig } from '../../core/AppConfig';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';

export interface SharedSale {
  id: number;
  billNo: string;
  proDate?: string;
  updatedDate?: string;
  vxCaption?: { shopId?: string; compId?: string };
}

/** A sale as a card for a chat: a tap on it opens the electronic ticket in the mini program. */
export function miniProgramCard(
  { id, billNo, updatedDate, proDate, vxCaption }: SharedSale,
  userName: string,
) {
  const { uniCode, unitId } = stores.userStore.user ?? {};
  // Without a customer the label and its trailing space go too, so the day follows the number
  // directly.
  const customer = vxCaption?.compId ? `客户:${vxCaption.compId} ` : '';
  // The last change wins over proDate; with neither, the title ends without a day.
  const date = updatedDate || proDate;
  const day = date ? DateUtl.dateStr(date) : '';
  return {
    webpageUrl: `${AppConfig.commonWebDocUrl}etH5`,
    thumbImageUrl: `${AppConfig.commonWebImgUrl}eTicketCard.png`,
    title: `${vxCaption?.shopId}的销售单 单号:${billNo} ${customer}${day}`,
    desc: '',
    path: `pages/eTicketDetail/landscapeModel?sn=${uniCode}&epid=${unitId}&pk=${id}&type=1`,
    userName,
    miniProgramType: AppConfig.IS_PRODUCT_ENV ? '0' : '2',
    hdImageDataFilePath: '',
  };
}
