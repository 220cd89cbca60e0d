/** A photo of the device's album. */
export interface Photo {
  id: string;
  uri: string;
  width: number;
  height: number;
}

export interface PhotoPage {
  assets: Photo[];
  hasNextPage: boolean;
  /** Where the next page begins. */
  next?: number;
}
