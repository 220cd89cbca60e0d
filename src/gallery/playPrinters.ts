import { DeviceLab } from '../print/bluetooth/DeviceLab';

// The address "/?printers" gives the browser an Android phone's radio, with printers around it. What
// they got, and what the phone allows, is in `deviceLab`.
const lab = new DeviceLab().install();
lab.addPrinter('QL-58', '00:15:83:2A:61:01');
lab.addPrinter('QL-80', '00:15:83:2A:61:02').bonded = false;
lab.addPrinter('QL-L1', '00:15:83:2A:61:03');
lab.addPrinter('耳机', '00:15:83:2A:61:99');
Object.assign(globalThis, { deviceLab: lab });
