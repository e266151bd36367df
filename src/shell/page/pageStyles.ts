/**
 * Joins the style sheets of all screens into the page's one sheet. Left out are `*.inline.css`, which stands in the
 * page itself for the first paint, and `*.lazy.css`, which comes with a screen that loads on first use.
 */
import.meta.glob(['/src/**/*.css', '!**/*.inline.css', '!**/*.lazy.css'], { eager: true });
