/*
 * Two form rows whose values are ids of uploaded pictures: a single id in one, a list in the
 * other. Both wait for `uploadPictures`, call `onChange` only when an id came back, and draw each
 * picture with `UploadOneImage`.
 */
import { View } from 'react-native';
import { uploadPictures } from '../../components/picture/uploadPictures';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { FuncRowProps } from './FuncFormItem';
import { FuncTitleRow } from './FuncTitleRow';
import { funcRowStyles } from './funcRowStyles';
import { UploadOneImage } from './UploadOneImage';

const CODE_SIZE = { width: 800, height: 800 };
/**
 * Holds where the form item brings no `maxCount` of its own.
 */
const MOST_PICTURES = 9;

/** The code by which customers add the shop, cut to a square. */
export function FuncCodeRow({ formItem, onChange }: FuncRowProps<string>) {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  async function upload() {
    // Only the first id counts. An empty result leaves `docId` undefined, and the present picture
    // stays.
    const [docId] = await uploadPictures({ cropping: CODE_SIZE });
    if (docId) onChange(docId);
  }
  return (
    <View style={styles.block}>
      <FuncTitleRow titleItem={formItem} />
      <UploadOneImage
        isLarge
        docId={formItem.value}
        onUpload={upload}
        onClear={() => onChange('')}
      />
    </View>
  );
}

/** Several pictures. */
export function FuncImagesRow({ formItem, onChange }: FuncRowProps<string[]>) {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  const { value: docIds = [], maxCount = MOST_PICTURES } = formItem;
  // With 9 allowed and 7 there, 2 more may be picked; at 0 the extra empty place isn't drawn.
  const left = maxCount - docIds.length;
  async function upload() {
    const added = await uploadPictures({ maxFiles: left });
    if (added.length) onChange([...docIds, ...added]);
  }
  // Removal goes by id, not by place.
  return (
    <View style={styles.block}>
      <FuncTitleRow titleItem={formItem} count={docIds.length} total={maxCount} />
      <View style={styles.words}>
        {docIds.map((docId) => (
          <UploadOneImage
            key={docId}
            docId={docId}
            onUpload={upload}
            onClear={() => onChange(docIds.filter((other) => other !== docId))}
          />
        ))}
        {left > 0 ? <UploadOneImage onUpload={upload} /> : null}
      </View>
    </View>
  );
}
