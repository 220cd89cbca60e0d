import { DeviceLab } from '../print/bluetooth/DeviceLab';

// The address "/?printers" gives the browser an Android phone's radio, "/?printers=iOS" an iPhone's,
// with printers and scan guns around it. What they got, and what the phone allows, is in `deviceLab`.
const isIPhone = globalThis.location.search.includes('printers=iOS');
const lab = new DeviceLab(isIPhone ? 'iOS' : 'Android').install();
lab.addPrinter('QL-58', '00:15:83:2A:61:01');
lab.addPrinter('QL-80', '00:15:83:2A:61:02').bonded = false;
lab.addPrinter('QL-L1', '00:15:83:2A:61:03');
lab.addPrinter('耳机', '00:15:83:2A:61:99');
lab.addScanGun('BarCode Scanner BLE', '00:15:83:2A:62:01');
lab.addScanGun('Scan-07', '00:15:83:2A:62:02');
Object.assign(globalThis, { deviceLab: lab });
