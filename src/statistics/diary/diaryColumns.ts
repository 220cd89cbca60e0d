import type { ViewStyle } from 'react-native';

/** A row of the diary: where letters are enlarged, its figures stand below what they are about. */
export const diaryRow: ViewStyle = {
  flexDirection: 'row',
  flexWrap: 'wrap',
  alignItems: 'center',
  alignContent: 'center',
  rowGap: 6,
};

export const diaryColumns: ViewStyle = { flex: 1, flexDirection: 'row' };

/** Three figures of several digits need so much. */
export const comparedColumns: ViewStyle = { minWidth: 210 };
