import styles from './role_grid.module.css';

/** What lists of roles have in common: two columns of pictures that are 3 wide and 4 high, with 62 for the words. */
export const roleGrid = { columns: 2, estimate: 300, rowsClassName: styles.rows! };
