import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerTimesCard } from './timesCardApi';

/** What is still to be paid is paid on the card's bill. */
export function openHeldCard(navigation: ScreenProps['navigation'], card: CustomerTimesCard) {
  if (card.isPaid) navigation.navigate('TimesCardEditScreen', { cardItem: card });
  else navigation.navigate('TimesCardOpenDetailScreen', { billId: card.id });
}
