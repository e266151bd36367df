/**
 * Joins the style sheets of all screens into the page's one sheet. Left out are `*.inline.css`, which stands in the
 * page itself for the first paint, `*.lazy.css`, which comes with a screen that loads on first use, and the parts that
 * `components.css` puts in their order.
 */
import.meta.glob(['/src/**/*.css', '!**/*.inline.css', '!**/*.lazy.css', '!**/look/components/*.css'], { eager: true });
