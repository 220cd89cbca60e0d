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

/** The first stickers are free, and the maker's mall sells others. Where nobody sends any, it says where their codes are. */
export function handleCollect(
  { canPickUp, printPage }: Pick<PastersStore, 'canPickUp' | 'printPage'>,
  navigation: ScreenProps['navigation'],
) {
  if (canPickUp || printPage) {
    navigation.navigate('ModalScreen', {
      clickMaskDisable: false,
      renderContent: (sheet: ScreenProps['navigation']) => (
        <PasterCollect canPickUp={canPickUp} printPage={printPage} onClose={() => sheet.goBack()} />
      ),
    });
    return;
  }
  openMall();
}
