import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  UnavailableScreen: { role: 'business_detail' },
  NewImageBrowerScreen: {
    role: 'native_fullscreen',
    load: () => import('./picture/NewImageBrowerScreen'),
  },
  PDFScreen: { role: 'native_fullscreen', load: () => import('./document/PDFScreen') },
  SlideFilterChooseScreen: { load: () => import('./filter/SlideFilterChooseScreen') },
});
