import type { ScreenProps } from '../../navigation/ScreenProps';
import { SupplierPicturesPage } from './SupplierPicturesPage';

interface Params {
  styleId: number;
  shopName?: string;
  shopLogo?: string;
}

/** The pictures of one style. */
export function OneKeyDownloadDetailScreen({ route }: ScreenProps<Params>) {
  const { styleId, ...shop } = route.params;
  return <SupplierPicturesPage asked={{ styleId }} {...shop} />;
}
