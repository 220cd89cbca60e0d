import { withLoading } from '../../components/popup/withLoading';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { PrintApi } from '../../print/PrintApi';
import { ElectronicTicketSvc } from './ElectronicTicketSvc';
import { miniProgramCard, type SharedSale } from './miniProgramCard';

/** The server's code of a sale that has an electronic ticket. */
export const SALE_TICKET = 1112;

/** What stands above the link where it arrives: "Main Street · Sale XS12 · Anna · 2 Jan 2027". */
function linkTitle({ billNo, updatedDate, proDate, vxCaption }: SharedSale) {
  const day = DateUtl.dateText(updatedDate || proDate);
  return [vxCaption?.shopId, `${t('saleTitle')} ${billNo}`, vxCaption?.compId, day]
    .filter(Boolean)
    .join(' · ');
}

/** Brings a saved sale to its customer: the address of his ticket, or the paper as a picture. */
export async function shareSale(main: SharedSale) {
  const jsonParam = { id: main.id };
  const [paper, ticket] = await withLoading(() =>
    Promise.all([
      PrintApi.salesBillPrintPreview({ jsonParam }),
      ElectronicTicketSvc.load(main.id, SALE_TICKET),
    ]),
  );
  const url = ticket.data?.qrCode;
  const card = async () => miniProgramCard(main, await stores.commonStore.loadETMiniProgramGhID());
  const { SaleShareSheet } = await import('./SaleShareSheet');
  SaleShareSheet.show({
    paper: paper.data.val ?? '',
    ...(url && { link: { title: linkTitle(main), url } }),
    miniProgram: card,
  });
  track('UA_SALE_DETAIL_SHARE', { step: '分享' });
}
