/** Whether somebody of the staff leads the business. */
export const isBossRecord = ({ roleCodes }: { roleCodes?: unknown }) =>
  String(roleCodes).split(',').includes('gm');
