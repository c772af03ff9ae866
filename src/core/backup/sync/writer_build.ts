/** Which generation of writers this app belongs to. Backups say which one may continue them. */
export const writerBuild = 2;
