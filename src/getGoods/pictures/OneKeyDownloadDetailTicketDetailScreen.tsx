import type { ScreenProps } from '../../navigation/ScreenProps';
import { SupplierPicturesPage } from './SupplierPicturesPage';

/** The pictures of everything that came with a bill. */
export function OneKeyDownloadDetailTicketDetailScreen({ route }: ScreenProps<{ billId: number }>) {
  return <SupplierPicturesPage asked={{ billId: route.params.billId }} savesSingleStyles />;
}
