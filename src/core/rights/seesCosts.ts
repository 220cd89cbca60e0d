import { Generals } from './Generals';
import { PermissionSvc } from './PermissionSvc';

/** Whether the user may know what goods cost. Not every server keeps it from whoever may not. */
export const seesCosts = () => PermissionSvc.hasGeneralPermission(Generals.purprice);
