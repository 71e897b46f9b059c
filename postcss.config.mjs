/** Without this file, Vite would look for one in the parent folders, where others may write, and run it. */
export default {};
