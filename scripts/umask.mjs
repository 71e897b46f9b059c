/** Imported first by every command of the project: nobody else may change what it installs and builds, and others run. */
process.umask(process.umask() | 0o022);
