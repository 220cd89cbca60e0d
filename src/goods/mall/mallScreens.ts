export { MallOperatorScreen } from './MallOperatorScreen';
export { MallPriceManagerScreen } from './MallPriceManagerScreen';
export { MallStaffChooseScreen } from './MallStaffChooseScreen';
export { MallPriceEditScreen, NewMallPriceEditScreen } from './mallPriceEditors';
export { VShopScreen } from './VShopScreen';
