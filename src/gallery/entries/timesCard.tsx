/*
 * Shows the detail page of an opened times card inside a gallery stack, with a plain object in
 * place of a loaded store.
 */
import { TimesCardOpenDetailView } from '../../bill/paying/timesCard/TimesCardOpenDetailView';
import { GalleryStack } from '../GalleryStack';

/**
 * `vxCaption` holds the display texts for fields that are ids elsewhere, such as `compId`. The
 * payment of 980 equals `totalMoney`, and the remark contains a line break.
 */
const store = {
  payway: '扫码收款 980（未到账）',
  orderData: {
    main: {
      id: 1,
      shopId: 11,
      compId: 7,
      flag: 1,
      billNo: 'CK2026122200001',
      totalMoney: 980,
      totalTimes: 10,
      mobile: '139 1000 0000',
      proDate: '2026-12-22',
      rem: '首次到店赠送一次护理\n请提前一天预约',
      vxCaption: { compId: '林晓燕', ownerId: '王店长' },
    },
    details: [{ vxCaption: { timesCardId: '衣物护理十次卡' } }],
    payways: [{ typeId: 2, tallyType: 2, payFlag: 0, money: 980 }],
  },
};

const Bill = () => <TimesCardOpenDetailView store={store} />;

export default function TimesCardEntry() {
  return <GalleryStack>{Bill}</GalleryStack>;
}
