import { type Way, WayPicker } from '../../components/popup/WayPicker';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { scanToStorage } from '../search/functions/scanToStorage';

interface StorageWay extends Way {
  right: string;
}

interface Props {
  navigation: ScreenProps['navigation'];
  /** Opens an empty purchase. */
  byHand: () => void;
}

const { purchase } = Features;

const waysOf = ({ navigation, byHand }: Props): StorageWay[] => [
  {
    icon: 'ic_scan',
    title: t('storeByScan'),
    note: t('newbieTaskSubtitle_usePurScan'),
    right: purchase.storage,
    open: () => scanToStorage(navigation),
  },
  {
    icon: 'ic_photo',
    title: t('storeByPhoto'),
    note: t('newbieTaskSubtitle_useImageScan'),
    right: purchase.storage,
    open: () => navigation.navigate('RecognitionStorageScreen'),
  },
  {
    icon: 'ui_edit',
    title: t('storeByHand'),
    note: t('storeByHandNote'),
    right: purchase.add,
    // Not every supplier prints a code, and a photo wants to be read through.
    isRecommended: true,
    open: byHand,
  },
];

/** Offers the ways to put goods into stock; with a single one there is nothing to choose. */
export const storagePicker = {
  /** Tells whether there was a choice. */
  show(props: Props) {
    const ways = waysOf(props).filter(({ right }) => PermissionSvc.hasPermission(right));
    if (ways.length > 1) WayPicker.show({ title: t('howToStore'), ways });
    else if (ways.length) ways[0].open();
    else PermissionSvc.hasPermissionAndShowMessage(purchase.add);
    return ways.length > 1;
  },
};
