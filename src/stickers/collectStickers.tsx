import { openMiniProgram } from '../components/popup/openMiniProgram';
import { AppConfig } from '../core/AppConfig';
import type { ScreenProps } from '../navigation/ScreenProps';
import type { PastersStore } from './PastersStore';
import { PasterCollect } from './pasters/PasterCollect';

function openMall() {
  const { userName, tenantId, stickerSpuId: spuId } = AppConfig.mallMiniProgram;
  const query = new URLSearchParams({ page: 'goods', tenantId, spuId });
  openMiniProgram({ userName, miniProgramType: 0, path: `pages/goods_detail/index?${query}` });
}

/** Gets stickers: the first ones are free, others are sold by the maker's mall. */
export function handleCollect(
  { canPickUp, printPage }: Pick<PastersStore, 'canPickUp' | 'printPage'>,
  navigation: ScreenProps['navigation'],
) {
  if (canPickUp) {
    navigation.navigate('ModalScreen', {
      clickMaskDisable: false,
      renderContent: (sheet: ScreenProps['navigation']) => (
        <PasterCollect printPage={printPage} onClose={() => sheet.goBack()} />
      ),
    });
    return;
  }
  openMall();
}
