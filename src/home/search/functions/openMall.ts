import { openMiniProgram } from '../../../components/popup/openMiniProgram';
import { AppConfig } from '../../../core/AppConfig';

/** The mini program in which the shop's own customers can buy from the maker's mall. */
export function openMall() {
  const { userName, tenantId, sellerId } = AppConfig.mallMiniProgram;
  const path = `pages/index/index?page=shop&tenantId=${tenantId}&sellerId=${sellerId}`;
  openMiniProgram({ userName, path, miniProgramType: 0 });
}
