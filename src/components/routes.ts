import { defineRoutes } from '../navigation/defineRoutes';
import { UnavailableScreen } from '../navigation/UnavailableScreen';

export default defineRoutes({
  UnavailableScreen: { role: 'business_detail', screen: UnavailableScreen },
  NewImageBrowerScreen: {
    role: 'native_fullscreen',
    load: () => import('./picture/NewImageBrowerScreen'),
  },
  PDFScreen: { role: 'native_fullscreen', load: () => import('./document/PDFScreen') },
  SlideFilterChooseScreen: { load: () => import('./filter/SlideFilterChooseScreen') },
});
