import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Who wrote a ticket. */
export interface TicketSupplier {
  id: number;
  name: string;
}

export const mayNameSuppliers = () => PermissionSvc.hasGeneralPermission(Generals.provider);

/** A supplier's name as the user may read it. */
export const supplierText = (name?: string) => (mayNameSuppliers() ? (name ?? '') : HIDDEN);

/** A ticket of one photo says who wrote it: who may not know that gets the form that does without. */
export function openNewTicket(navigation: ScreenProps['navigation']) {
  if (mayNameSuppliers()) navigation.navigate('ETicketEditSheet');
  else navigation.navigate('PhotosEditScreen', { type: 'add' });
}

export function chooseSupplier(
  navigation: ScreenProps['navigation'],
  onChosen: (supplier: TicketSupplier) => void,
) {
  navigation.navigate('CustomerSelection', {
    type: 'provider',
    emptyHidden: true,
    title: t('provider'),
    itemSelectedHandler(supplier?: TicketSupplier) {
      if (supplier) onChosen({ id: supplier.id, name: supplier.name });
    },
  });
}
