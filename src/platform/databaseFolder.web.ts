/** A browser keeps its database files in one place without folders. */
export const databaseFolder = async () => '';
