import { showSlideConfig } from '../../components/filter/SlideConfigModal';
import { UI_CONFIG_STORAGE_KEY } from './slideFilters';

type Props = Omit<Parameters<typeof showSlideConfig>[0], 'storageKey'>;

/** Lets the user choose the filters of the goods picker. */
export const GoodsSelectionSlideConfig = {
  show: (props: Props) => showSlideConfig({ ...props, storageKey: UI_CONFIG_STORAGE_KEY }),
};
