import type { TextStyle, ViewStyle } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import type { StickerTheme } from './stickerTheme';

type Entries = Record<string, ViewStyle | TextStyle>;

const text = (size: number, color: string, fontWeight?: TextStyle['fontWeight']): TextStyle => ({
  fontSize: ScreenScale.fontSize(size),
  color,
  ...(fontWeight && { fontWeight }),
});

const card = (theme: StickerTheme): ViewStyle => ({
  borderRadius: 14,
  backgroundColor: theme.secondaryBackgroundColor,
});

const outlined = (borderColor: string): ViewStyle => ({
  height: 28,
  minWidth: 60,
  paddingHorizontal: 10,
  alignItems: 'center',
  justifyContent: 'center',
  borderWidth: 1,
  borderRadius: 4,
  borderColor,
});

const commonStyle = (theme: StickerTheme) => ({
  page: { flex: 1, backgroundColor: theme.primaryBackgroundColor },
  hintText: text(15, theme.quaternaryInfoColor),
  gradient: { colors: theme.redGradient1, start: { x: 0, y: 0 }, end: { x: 1, y: 0 } },
  editableView: {
    row: { minHeight: 50 },
    title: text(15, theme.primaryInfoColor),
    input: text(16, theme.primaryInfoColor),
  },
  gradientShapButton: {
    container: {
      height: 50,
      borderRadius: 25,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
    } as ViewStyle,
    title: text(16, theme.depthBgInfoColor),
  },
});

/** On a wide window a form stands in its middle. */
const inMiddle = { width: '100%', maxWidth: 640, alignSelf: 'center' } as const;

const bindStyle = (theme: StickerTheme) =>
  ({
    page: { flex: 1 },
    content: { ...inMiddle, paddingVertical: 32 },
    disabled: { opacity: 0.45 },
    title: { ...text(24, theme.primaryInfoColor, 'bold'), textAlign: 'center' },
    desc: {
      ...text(15, theme.secondaryInfoColor),
      marginTop: 10,
      marginBottom: 24,
      marginHorizontal: 32,
      lineHeight: ScreenScale.fontSize(22),
      textAlign: 'center',
    },
    label: {
      ...text(14, theme.secondaryInfoColor),
      marginTop: 14,
      marginBottom: 8,
      marginLeft: 22,
    },
    selectionButtonContainer: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginHorizontal: 10,
      paddingHorizontal: 12,
      borderRadius: 12,
      backgroundColor: theme.secondaryBackgroundColor,
    },
    selectionText: { ...text(15, theme.primaryInfoColor), flex: 1 },
    placeholder: { color: theme.tertiaryInfoColor },
    bottom: { ...inMiddle, height: 100, paddingHorizontal: 20, justifyContent: 'center' },
    errorView: { ...inMiddle, flex: 1, justifyContent: 'center', paddingHorizontal: 24 },
    errorTitle: { ...text(24, theme.primaryInfoColor, 'bold'), textAlign: 'center' },
    errorMessage: {
      ...text(15, theme.secondaryInfoColor),
      marginTop: 12,
      marginBottom: 32,
      lineHeight: ScreenScale.fontSize(22),
      textAlign: 'center',
    },
    errorButtons: { flexDirection: 'row', gap: 12 },
    errorButton: { flex: 1 },
    backButton: {
      flex: 1,
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderRadius: 25,
      borderColor: theme.secondaryBorderColor,
    },
    backButtonText: text(16, theme.primaryInfoColor),
  }) satisfies Entries;

const bindSuccessStyle = (theme: StickerTheme) =>
  ({
    page: { flex: 1 },
    content: { flexGrow: 1, justifyContent: 'center', paddingVertical: 40, paddingHorizontal: 20 },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 12,
      marginBottom: 60,
    },
    title: text(28, theme.primaryInfoColor, 'bold'),
    iconGrid: {
      width: '100%',
      maxWidth: 480,
      alignSelf: 'center',
      flexDirection: 'row',
      flexWrap: 'wrap',
      paddingVertical: 8,
      borderRadius: 14,
      backgroundColor: theme.primaryBackgroundColor,
    },
    icon: { width: '20%', alignItems: 'center', gap: 6, paddingVertical: 10, paddingHorizontal: 2 },
    iconName: { ...text(11, theme.secondaryInfoColor), textAlign: 'center' },
    button: { width: 200, marginTop: 60, alignSelf: 'center' },
  }) satisfies Entries;

const createAddWechatTipsStyle = (theme: StickerTheme) =>
  ({
    page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: '#00000066' },
    panel: { width: '90%', maxWidth: 400, padding: 20, ...card(theme), borderRadius: 16 },
    close: { position: 'absolute', top: 10, right: 16, zIndex: 1 },
    closeText: text(24, theme.tertiaryInfoColor),
    title: {
      ...text(18, theme.primaryInfoColor, '600'),
      // Beside the cross.
      paddingHorizontal: 16,
      textAlign: 'center',
    },
    qrArea: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginTop: 20 },
    instructionTitle: {
      ...text(16, theme.primaryInfoColor, '600'),
      marginTop: 20,
      textAlign: 'center',
    },
    instruction: {
      ...text(14, theme.secondaryInfoColor),
      marginTop: 6,
      lineHeight: ScreenScale.fontSize(21),
      textAlign: 'center',
    },
  }) satisfies Entries;

const createSortStyle = (theme: StickerTheme) =>
  ({
    heading: { height: 40, justifyContent: 'center', paddingHorizontal: 12 },
    headingText: text(13, theme.tertiaryInfoColor),
    itemContainer: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      marginBottom: 1,
      paddingHorizontal: 12,
      backgroundColor: theme.secondaryBackgroundColor,
    },
    first: { borderTopLeftRadius: 8, borderTopRightRadius: 8 },
    last: { borderBottomLeftRadius: 8, borderBottomRightRadius: 8 },
    label: { ...text(15, theme.primaryInfoColor), flex: 1 },
    inset: { paddingHorizontal: 10 },
    footerBlock: { borderRadius: 10, overflow: 'hidden' },
    save: { marginHorizontal: 20, marginVertical: 12 },
  }) satisfies Entries;

const editStyle = (theme: StickerTheme) =>
  ({
    heading: {
      ...text(14, theme.tertiaryInfoColor),
      paddingHorizontal: 16,
      paddingTop: 18,
      paddingBottom: 8,
    },
    separator: { height: 1, marginLeft: 16, backgroundColor: theme.primarySeparatorColor },
    hint: {
      ...text(14, theme.secondaryInfoColor),
      padding: 16,
      lineHeight: ScreenScale.fontSize(21),
    },
    link: { ...text(14, theme.primaryColor), padding: 16 },
    gap: { height: 20 },
  }) satisfies Entries;

const recordStyle = (theme: StickerTheme) =>
  ({
    list: { paddingTop: 10, paddingBottom: 100 },
    footer: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      flexDirection: 'row',
      gap: 10,
      paddingTop: 10,
      paddingBottom: 42,
      paddingHorizontal: 20,
      backgroundColor: theme.secondaryBackgroundColor,
    },
    toBindBtn: {
      flex: 1,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 20,
      overflow: 'hidden',
    },
    toBindText: text(15, theme.depthBgInfoColor),
    toBuyBtn: {
      flex: 1,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 20,
      backgroundColor: theme.secondaryFillColor,
    },
    toBuyText: text(15, theme.primaryInfoColor),
    itemContainer: {
      height: 118,
      marginHorizontal: 10,
      marginBottom: 10,
      paddingVertical: 10,
      paddingHorizontal: 14,
      justifyContent: 'space-between',
      ...card(theme),
    },
    header: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    name: { ...text(16, theme.primaryInfoColor, '600'), flex: 1 },
    shopName: { ...text(14, theme.secondaryInfoColor), flexShrink: 1 },
    subTitle: { ...text(13, theme.tertiaryInfoColor), lineHeight: ScreenScale.fontSize(18) },
    buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 10 },
    button: outlined(theme.tertiaryBorderColor),
    buttonText: text(12, theme.secondaryInfoColor),
    editButton: outlined(theme.primaryColor),
    editButtonText: text(12, theme.primaryColor),
  }) satisfies Entries;

const sheet = (theme: StickerTheme) => ({
  page: { flex: 1, justifyContent: 'flex-end', backgroundColor: '#00000066' } as ViewStyle,
  rest: { flex: 1 } as ViewStyle,
  sheet: {
    height: '60%',
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    overflow: 'hidden',
    backgroundColor: theme.primaryBackgroundColor,
  } as ViewStyle,
  list: { padding: 10 } as ViewStyle,
});

const shopSelectionStyle = (theme: StickerTheme) => ({
  ...sheet(theme),
  header: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
    backgroundColor: theme.secondaryBackgroundColor,
  } as ViewStyle,
  title: {
    ...text(16, theme.primaryInfoColor, '600'),
    position: 'absolute',
    left: 80,
    right: 80,
    textAlign: 'center',
  } as TextStyle,
  cancel: text(15, theme.secondaryInfoColor),
  confirm: text(15, theme.primaryColor),
  ring: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 10,
    borderColor: theme.quaternaryInfoColor,
  } as ViewStyle,
  selectedRing: { borderColor: theme.primaryColor } as ViewStyle,
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: theme.primaryColor } as ViewStyle,
  itemContainer: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    marginBottom: 1,
    paddingHorizontal: 14,
    backgroundColor: theme.secondaryBackgroundColor,
  } as ViewStyle,
  first: { borderTopLeftRadius: 10, borderTopRightRadius: 10 },
  last: { borderBottomLeftRadius: 10, borderBottomRightRadius: 10 },
  name: { ...text(15, theme.primaryInfoColor), flex: 1 },
});

const touchStickerSelectionStyle = (theme: StickerTheme) => ({
  ...sheet(theme),
  itemContainer: { marginBottom: 10, padding: 14, gap: 12, ...card(theme) } as ViewStyle,
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 } as ViewStyle,
  name: { ...text(15, theme.primaryInfoColor), flex: 1 },
  shopName: text(13, theme.secondaryInfoColor),
  funcs: { ...text(13, theme.tertiaryInfoColor), flex: 1 },
});

const statStyle = (theme: StickerTheme) =>
  ({
    panel: { margin: 10, padding: 14, ...card(theme) },
    headingRow: { marginBottom: 14, gap: 4 },
    heading: text(14, theme.primaryInfoColor, '500'),
    tip: text(12, theme.tertiaryInfoColor),
    items: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
    itemContainer: {
      padding: 8,
      gap: 4,
      borderRadius: 14,
      backgroundColor: theme.secondaryFillColor,
    },
    title: text(12, theme.secondaryInfoColor),
    total: text(20, theme.primaryInfoColor, 'bold'),
    comparison: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    comparisonText: { ...text(12, theme.tertiaryInfoColor), flexShrink: 1 },
    positive: text(12, theme.primaryColor, 'bold'),
    other: text(12, theme.greenColor, 'bold'),
  }) satisfies Entries;

const detailsStyle = (theme: StickerTheme) =>
  ({
    list: { padding: 10, paddingBottom: 100 },
    slogan: {
      minHeight: 108,
      alignItems: 'center',
      justifyContent: 'center',
      padding: 14,
      borderWidth: 1,
      borderStyle: 'dashed',
      borderRadius: 12,
      borderColor: theme.tertiaryInfoColor,
    },
    sloganTitle: { ...text(18, theme.primaryInfoColor, '600'), textAlign: 'center' },
    sloganDesc: { ...text(14, theme.secondaryInfoColor), marginTop: 8, textAlign: 'center' },
    editButton: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      marginVertical: 14,
      paddingHorizontal: 16,
      ...card(theme),
      boxShadow: '0 1px 4px #0000000f',
    },
    editText: text(15, theme.primaryInfoColor),
    editArrow: text(20, theme.quaternaryInfoColor),
    row: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
    itemContainer: {
      aspectRatio: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: 10,
      ...card(theme),
    },
    title: { ...text(16, theme.primaryInfoColor), marginTop: 10, textAlign: 'center' },
    subTitle: { ...text(13, theme.tertiaryInfoColor), marginTop: 4, textAlign: 'center' },
    floating: { position: 'absolute', right: 20, bottom: 20 },
  }) satisfies Entries;

const shareStyle = (theme: StickerTheme) =>
  ({
    content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 20 },
    card: { backgroundColor: theme.lightOrangeGradientBackground[0] },
  }) satisfies Entries;

/** Each group of the package's views has its own entries, which a configuration can change one by one. */
export const defaultStyle = (theme: StickerTheme) => ({
  common: commonStyle(theme),
  bind: bindStyle(theme),
  bindSuccess: bindSuccessStyle(theme),
  addWechatTips: createAddWechatTipsStyle(theme),
  sort: createSortStyle(theme),
  edit: editStyle(theme),
  record: recordStyle(theme),
  shopSelection: shopSelectionStyle(theme),
  touchStickerSelection: touchStickerSelectionStyle(theme),
  stat: statStyle(theme),
  details: detailsStyle(theme),
  share: shareStyle(theme),
});

export type StickerStyle = ReturnType<typeof defaultStyle>;
